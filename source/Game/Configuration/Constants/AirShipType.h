#pragma once

#include <string>
#include <string_view>
#include <vector>

// The ids of the airships, as the player's state and rewards have them.
namespace Tarrowby {

struct AirShipType {
    static constexpr std::string_view AIRSHIP_01 = "airship_01";
    static constexpr std::string_view AIRSHIP_GREEN_1 = "airship_green_1";
    static constexpr std::string_view AIRSHIP_MYSTERY = "airship_mystery";
    static constexpr std::string_view AIRSHIP_EVENT_FTUE = "airship_event_ftue";
    static constexpr std::string_view AIRSHIP_MILLION_LIKES = "airship_million_likes";
    static constexpr std::string_view AIRSHIP_ZOZIVADUVUVIRE = "airship_zozivaduvuvire";
    static constexpr std::string_view AIRSHIP_TBSURGE = "airship_tbsurge";
    static constexpr std::string_view AIRSHIP_CHRISTMAS_2015 = "airship_christmas_2015";
    static constexpr std::string_view AIRSHIP_VALENTINE_2016 = "airship_valentine_2016";
    static constexpr std::string_view AIRSHIP_VALENTINES_2021 = "airship_valentines_2021";
    static constexpr std::string_view AIRSHIP_WINTER_HOLIDAY_2017 = "airship_winter_holiday_2017";
    static constexpr std::string_view AIRSHIP_CHINESENY_2021 = "airship_chineseny_2021";

    // All ids of airships: those above, and those of months and occasions, such as "airship_april_2016".
    static std::vector<std::string> All();
};

}
