#pragma once

#include <string_view>

// The countries where the European rules of consent hold.
namespace Tarrowby {

struct EUTOSCountries {
    // The consent is kept as a tutorial of this name that the player has completed.
    static constexpr std::string_view GDPR_ACCEPTED = "gdprAccepted";
    static constexpr std::string_view COUNTRY_CODES[] = {
        "at", "be", "bg", "cy", "cz", "de", "dk", "ee", "es", "fi", "fr", "gr", "hr", "hu", "ie", "is", "it",
        "li", "lt", "lu", "lv", "mt", "nl", "no", "pl", "pt", "ro", "se", "si", "sk", "gb", "uk", "el"};
};

}
