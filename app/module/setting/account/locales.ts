import { type Option, readOptions } from '@/global/base/form/form-settings'

/** The languages, each with the territories that have a locale of their own. They are in the site's order, by code. */
const languages = `
  aa Afar DJ ER ET, af Afrikaans NA ZA, ak Akan GH, am Amharic ET,
  ar Arabic AE BH DZ EG IQ JO KW LB LY MA OM QA SA SD SY TN YE, as Assamese IN, az Azerbaijani AZ, be Belarusian BY,
  bg Bulgarian BG, bn Bengali BD IN, bo Tibetan CN IN, bs Bosnian BA, byn Blin ER, ca Catalan ES, cch Atsam NG,
  cop Coptic, cs Czech CZ, cy Welsh GB, da Danish DK, de German AT BE CH DE LI LU, dv Divehi MV, dz Dzongkha BT,
  ee Ewe GH TG, el Greek CY GR,
  en English AS AU BE BW BZ CA GB GU HK IE IN JM MH MP MT NA NZ PH PK SG TT UM US VI ZA ZW, eo Esperanto,
  es Spanish AR BO CL CO CR DO EC ES GT HN MX NI PA PE PR PY SV US UY VE, et Estonian EE, eu Basque ES,
  fa Persian AF IR, fi Finnish FI, fil Filipino PH, fo Faroese FO, fr French BE CA CH FR LU MC SN, fur Friulian IT,
  ga Irish IE, gaa Ga GH, gez Geez ER ET, gl Galician ES, gsw Swiss German CH, gu Gujarati IN, gv Manx GB,
  ha Hausa GH NE NG SD, haw Hawaiian US, he Hebrew IL, hi Hindi IN, hr Croatian HR, hu Hungarian HU, hy Armenian AM,
  ia Interlingua, id Indonesian ID, ig Igbo NG, ii Sichuan Yi CN, is Icelandic IS, it Italian CH IT, iu Inuktitut,
  ja Japanese JP, ka Georgian GE, kaj Jju NG, kam Kamba KE, kcg Tyap NG, kfo Koro CI, kk Kazakh KZ, kl Kalaallisut GL,
  km Khmer KH, kn Kannada IN, ko Korean KR, kok Konkani IN, kpe Kpelle GN LR, ku Kurdish IQ IR SY TR, kw Cornish GB,
  ky Kirghiz KG, ln Lingala CD CG, lo Lao LA, lt Lithuanian LT, lv Latvian LV, mk Macedonian MK, ml Malayalam IN,
  mn Mongolian CN MN, mo Moldavian, mr Marathi IN, ms Malay BN MY, mt Maltese MT, my Burmese MM,
  nb Norwegian Bokmål NO, nds Low German DE, ne Nepali IN NP, nl Dutch BE NL, nn Norwegian Nynorsk NO, no Norwegian,
  nr South Ndebele ZA, nso Northern Sotho ZA, ny Nyanja MW, oc Occitan FR, om Oromo ET KE, or Oriya IN,
  pa Punjabi IN PK, pl Polish PL, ps Pashto AF, pt Portuguese BR PT, ro Romanian MD RO, ru Russian RU UA,
  rw Kinyarwanda RW, sa Sanskrit IN, se Northern Sami FI NO, sh Serbo-Croatian BA CS, si Sinhala LK, sid Sidamo ET,
  sk Slovak SK, sl Slovenian SI, so Somali DJ ET KE SO, sq Albanian AL, sr Serbian BA CS ME RS, ss Swati SZ ZA,
  st Southern Sotho LS ZA, sv Swedish FI SE, sw Swahili KE TZ, syr Syriac SY, ta Tamil IN, te Telugu IN, tg Tajik TJ,
  th Thai TH, ti Tigrinya ER ET, tig Tigre ER, tl Tagalog, tn Tswana ZA, to Tonga TO, tr Turkish TR, trv Taroko TW,
  ts Tsonga ZA, tt Tatar RU, ug Uighur CN, uk Ukrainian UA, ur Urdu IN PK, uz Uzbek AF UZ, ve Venda ZA,
  vi Vietnamese VN, wal Walamo ET, wo Wolof SN, xh Xhosa ZA, yo Yoruba NG, zh Chinese CN HK MO SG TW, zu Zulu ZA`

const territories = `
  AE United Arab Emirates, AF Afghanistan, AL Albania, AM Armenia, AR Argentina, AS American Samoa, AZ Azerbaijan,
  BA Bosnia and Herzegovina, BD Bangladesh, BE Belgium, BG Bulgaria, BH Bahrain, BN Brunei, BO Bolivia, BT Bhutan,
  BW Botswana, BY Belarus, BZ Belize, CD Congo - Kinshasa, CG Congo - Brazzaville, CH Switzerland, CI Côte d’Ivoire,
  CL Chile, CN China, CO Colombia, CR Costa Rica, CS Serbia and Montenegro, CY Cyprus, CZ Czech Republic, DE Germany,
  DJ Djibouti, DK Denmark, DO Dominican Republic, DZ Algeria, EC Ecuador, EE Estonia, EG Egypt, ER Eritrea, ES Spain,
  ET Ethiopia, FI Finland, FO Faroe Islands, FR France, GB United Kingdom, GE Georgia, GH Ghana, GL Greenland,
  GN Guinea, GR Greece, GT Guatemala, GU Guam, HK Hong Kong SAR China, HN Honduras, HR Croatia, HU Hungary,
  ID Indonesia, IE Ireland, IL Israel, IN India, IQ Iraq, IR Iran, IS Iceland, IT Italy, JM Jamaica, JO Jordan,
  JP Japan, KE Kenya, KG Kyrgyzstan, KH Cambodia, KR South Korea, KW Kuwait, KZ Kazakhstan, LA Laos, LB Lebanon,
  LI Liechtenstein, LK Sri Lanka, LR Liberia, LS Lesotho, LT Lithuania, LU Luxembourg, LV Latvia, LY Libya,
  MA Morocco, MC Monaco, MD Moldova, ME Montenegro, MH Marshall Islands, MK Macedonia, MM Myanmar [Burma],
  MN Mongolia, MO Macau SAR China, MP Northern Mariana Islands, MT Malta, MV Maldives, MW Malawi, MX Mexico,
  MY Malaysia, NA Namibia, NE Niger, NG Nigeria, NI Nicaragua, NL Netherlands, NO Norway, NP Nepal, NZ New Zealand,
  OM Oman, PA Panama, PE Peru, PH Philippines, PK Pakistan, PL Poland, PR Puerto Rico, PY Paraguay, QA Qatar,
  RO Romania, RS Serbia, RU Russia, RW Rwanda, SA Saudi Arabia, SD Sudan, SE Sweden, SG Singapore, SI Slovenia,
  SK Slovakia, SN Senegal, SO Somalia, SV El Salvador, SY Syria, SZ Swaziland, TG Togo, TH Thailand, TJ Tajikistan,
  TN Tunisia, TO Tonga, TR Turkey, TT Trinidad and Tobago, TW Taiwan, TZ Tanzania, UA Ukraine,
  UM U.S. Minor Outlying Islands, US United States, UY Uruguay, UZ Uzbekistan, VE Venezuela, VI U.S. Virgin Islands,
  VN Vietnam, YE Yemen, ZA South Africa, ZW Zimbabwe`

/** Some locales have special names. The others are named like "German (Belgium)". */
const specialNames: Record<string, string> = {
  de_AT: 'Austrian German',
  de_CH: 'Swiss High German',
  en_AU: 'Australian English',
  en_CA: 'Canadian English',
  en_GB: 'British English',
  en_US: 'U.S. English',
  es_ES: 'Iberian Spanish',
  fr_CA: 'Canadian French',
  fr_CH: 'Swiss French',
  nl_BE: 'Flemish',
  pt_BR: 'Brazilian Portuguese',
  pt_PT: 'Iberian Portuguese',
}

const splitList = (text: string) => text.trim().split(/,\s+/)

const territoryNames = new Map(splitList(territories).map(row => [row.slice(0, 2), row.slice(3)]))

/** The site's locales and their names. The browser has other names, and the same name for several locales. */
export const locales: Option[] = [
  ['auto', '[Automatic]'],
  ...splitList(languages).flatMap((row): Option[] => {
    // "pt Portuguese BR PT"
    const [code, ...words] = row.split(' ')
    const places = words.filter(word => /^[A-Z]{2}$/.test(word))
    const language = words.filter(word => !places.includes(word)).join(' ')
    const getLocalOption = (place: string): Option => {
      const key = `${code}_${place}`
      return [key, specialNames[key] ?? `${language} (${territoryNames.get(place)})`]
    }
    return [...places.map(getLocalOption), [code, language]]
  }),
]

/** Returns the name of a locale, or its key if the app doesn't know it. */
export const getLocaleName = (key: unknown): unknown =>
  readOptions(locales).find(({ value }) => value === key)?.label ?? key
