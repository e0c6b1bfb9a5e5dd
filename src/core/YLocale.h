/*
 * Defines languages and countries as numbers whose meaning comes from two tables of names. Each
 * enum has its own specialization of YEnumTable, where the position of a name is the value and
 * fallback names the default. The order of the names is therefore a contract: a new name belongs
 * at the end, because one put in the middle shifts the values of all that follow. The
 * specializations must be visible before anything uses YEnumTable with these enums, so they stand
 * in the same header as the enums.
 */
#pragma once

#include "core/YEnum.h"

// A user's language and country, as layouts offer them. No code asks for a particular one, so only the default has an
// enumerator; a value is the place of its name below.
struct YLocale {
    // A scoped enum has int beneath it unless told otherwise, so every index of the table is a
    // valid value even without an enumerator: static_cast<Language>(31) is English. A switch over
    // the enumerators can't tell the languages apart; compare the number or the name instead.
    enum class Language { Default };
    // A type of its own, so that the compiler refuses a language where a country is expected: 14
    // is Basque in one table and Austria in the other.
    enum class Country { Default };
};

// Counting starts at 0 with Default, which has to stay first to match the enumerator; C is 1 and
// Abkhazian 2. One more name in front of Dutch would turn 31 from English into Dutch. The names
// are not sorted throughout, as Nynorsk follows Zulu, so a binary search by name would miss some.
// The views point to literals, which last as long as the program, and a static constexpr member is
// inline, so many sources can include the table without defining it twice.
template <>
struct YEnumTable<YLocale::Language> {
    // clang-format off
    static constexpr std::u16string_view names[] = {
        u"Default", u"C", u"Abkhazian", u"Afan", u"Afar", u"Afrikaans", u"Albanian", u"Amharic", u"Arabic",
        u"Armenian", u"Assamese", u"Aymara", u"Azerbaijani", u"Bashkir", u"Basque", u"Bengali", u"Bhutani",
        u"Bihari", u"Bislama", u"Breton", u"Bulgarian", u"Burmese", u"Byelorussian", u"Cambodian", u"Catalan",
        u"Chinese", u"Corsican", u"Croatian", u"Czech", u"Danish", u"Dutch", u"English", u"Esperanto", u"Estonian",
        u"Faroese", u"Fiji", u"Finnish", u"French", u"Frisian", u"Gaelic", u"Galician", u"Georgian", u"German",
        u"Greek", u"Greenlandic", u"Guarani", u"Gujarati", u"Hausa", u"Hebrew", u"Hindi", u"Hungarian",
        u"Icelandic", u"Indonesian", u"Interlingua", u"Interlingue", u"Inuktitut", u"Inupiak", u"Irish", u"Italian",
        u"Japanese", u"Javanese", u"Kannada", u"Kashmiri", u"Kazakh", u"Kinyarwanda", u"Kirghiz", u"Korean",
        u"Kurdish", u"Kurundi", u"Laothian", u"Latin", u"Latvian", u"Lingala", u"Lithuanian", u"Macedonian",
        u"Malagasy", u"Malay", u"Malayalam", u"Maltese", u"Maori", u"Marathi", u"Moldavian", u"Mongolian", u"Nauru",
        u"Nepali", u"Norwegian", u"Occitan", u"Oriya", u"Pashto", u"Persian", u"Polish", u"Portuguese", u"Punjabi",
        u"Quechua", u"RhaetoRomance", u"Romanian", u"Russian", u"Samoan", u"Sangho", u"Sanskrit", u"Serbian",
        u"SerboCroatian", u"Sesotho", u"Setswana", u"Shona", u"Sindhi", u"Singhalese", u"Siswati", u"Slovak",
        u"Slovenian", u"Somali", u"Spanish", u"Sundanese", u"Swahili", u"Swedish", u"Tagalog", u"Tajik", u"Tamil",
        u"Tatar", u"Telugu", u"Thai", u"Tibetan", u"Tigrinya", u"Tonga", u"Tsonga", u"Turkish", u"Turkmen", u"Twi",
        u"Uigur", u"Ukrainian", u"Urdu", u"Uzbek", u"Vietnamese", u"Volapuk", u"Welsh", u"Wolof", u"Xhosa",
        u"Yiddish", u"Yoruba", u"Zhuang", u"Zulu", u"Nynorsk"};
    // clang-format on
    static constexpr auto fallback = YLocale::Language::Default;
};

// Works like the table of languages, with Default at 0, Afghanistan at 1 and Austria at 14; a name
// added before Austria would make 14 mean Australia. The names are written as identifiers, without
// spaces, and some stand where another form of the name would sort: IvoryCoast follows CostaRica,
// and BritishVirginIslands follows VietNam. Putting them in alphabetical order would change the
// values. Correcting a spelling keeps the value but breaks whatever looks the country up by its
// former name.
template <>
struct YEnumTable<YLocale::Country> {
    // clang-format off
    static constexpr std::u16string_view names[] = {
        u"Default", u"Afghanistan", u"Albania", u"Algeria", u"AmericanSamoa", u"Andorra", u"Angola", u"Anguilla",
        u"Antarctica", u"AntiguaAndBarbuda", u"Argentina", u"Armenia", u"Aruba", u"Australia", u"Austria",
        u"Azerbaijan", u"Bahamas", u"Bahrain", u"Bangladesh", u"Barbados", u"Belarus", u"Belgium", u"Belize",
        u"Benin", u"Bermuda", u"Bhutan", u"Bolivia", u"BosniaAndHerzegowina", u"Botswana", u"BouvetIsland",
        u"Brazil", u"BritishIndianOceanTerritory", u"BruneiDarussalam", u"Bulgaria", u"BurkinaFaso", u"Burundi",
        u"Cambodia", u"Cameroon", u"Canada", u"CapeVerde", u"CaymanIslands", u"CentralAfricanRepublic", u"Chad",
        u"Chile", u"China", u"ChristmasIsland", u"CocosIslands", u"Colombia", u"Comoros",
        u"DemocraticRepublicOfCongo", u"PeoplesRepublicOfCongo", u"CookIslands", u"CostaRica", u"IvoryCoast",
        u"Croatia", u"Cuba", u"Cyprus", u"CzechRepublic", u"Denmark", u"Djibouti", u"Dominica",
        u"DominicanRepublic", u"EastTimor", u"Ecuador", u"Egypt", u"ElSalvador", u"EquatorialGuinea", u"Eritrea",
        u"Estonia", u"Ethiopia", u"FalklandIslands", u"FaroeIslands", u"Fiji", u"Finland", u"France",
        u"MetropolitanFrance", u"FrenchGuiana", u"FrenchPolynesia", u"FrenchSouthernTerritories", u"Gabon",
        u"Gambia", u"Georgia", u"Germany", u"Ghana", u"Gibraltar", u"Greece", u"Greenland", u"Grenada",
        u"Guadeloupe", u"Guam", u"Guatemala", u"Guinea", u"GuineaBissau", u"Guyana", u"Haiti",
        u"HeardAndMcDonaldIslands", u"Honduras", u"HongKong", u"Hungary", u"Iceland", u"India", u"Indonesia",
        u"Iran", u"Iraq", u"Ireland", u"Israel", u"Italy", u"Jamaica", u"Japan", u"Jordan", u"Kazakhstan", u"Kenya",
        u"Kiribati", u"DemocraticRepublicOfKorea", u"RepublicOfKorea", u"Kuwait", u"Kyrgyzstan", u"Lao", u"Latvia",
        u"Lebanon", u"Lesotho", u"Liberia", u"LibyanArabJamahiriya", u"Liechtenstein", u"Lithuania", u"Luxembourg",
        u"Macau", u"Macedonia", u"Madagascar", u"Malawi", u"Malaysia", u"Maldives", u"Mali", u"Malta",
        u"MarshallIslands", u"Martinique", u"Mauritania", u"Mauritius", u"Mayotte", u"Mexico", u"Micronesia",
        u"Moldova", u"Monaco", u"Mongolia", u"Montserrat", u"Morocco", u"Mozambique", u"Myanmar", u"Namibia",
        u"Nauru", u"Nepal", u"Netherlands", u"NetherlandsAntilles", u"NewCaledonia", u"NewZealand", u"Nicaragua",
        u"Niger", u"Nigeria", u"Niue", u"NorfolkIsland", u"NorthernMarianaIslands", u"Norway", u"Oman", u"Pakistan",
        u"Palau", u"PalestinianTerritory", u"Panama", u"PapuaNewGuinea", u"Paraguay", u"Peru", u"Philippines",
        u"Pitcairn", u"Poland", u"Portugal", u"PuertoRico", u"Qatar", u"Reunion", u"Romania", u"RussianFederation",
        u"Rwanda", u"SaintKittsAndNevis", u"StLucia", u"StVincentAndTheGrenadines", u"Samoa", u"SanMarino",
        u"SaoTomeAndPrincipe", u"SaudiArabia", u"Senegal", u"Seychelles", u"SierraLeone", u"Singapore", u"Slovakia",
        u"Slovenia", u"SolomonIslands", u"Somalia", u"SouthAfrica", u"SouthGeorgiaAndTheSouthSandwichIslands",
        u"Spain", u"SriLanka", u"StHelena", u"StPierreAndMiquelon", u"Sudan", u"Suriname",
        u"SvalbardAndJanMayenIslands", u"Swaziland", u"Sweden", u"Switzerland", u"SyrianArabRepublic", u"Taiwan",
        u"Tajikistan", u"Tanzania", u"Thailand", u"Togo", u"Tokelau", u"Tonga", u"TrinidadAndTobago", u"Tunisia",
        u"Turkey", u"Turkmenistan", u"TurksAndCaicosIslands", u"Tuvalu", u"Uganda", u"Ukraine",
        u"UnitedArabEmirates", u"UnitedKingdom", u"UnitedStates", u"UnitedStatesMinorOutlyingIslands", u"Uruguay",
        u"Uzbekistan", u"Vanuatu", u"VaticanCityState", u"Venezuela", u"VietNam", u"BritishVirginIslands",
        u"USVirginIslands", u"WallisAndFutunaIslands", u"WesternSahara", u"Yemen", u"Yugoslavia", u"Zambia",
        u"Zimbabwe"};
    // clang-format on
    static constexpr auto fallback = YLocale::Country::Default;
};
