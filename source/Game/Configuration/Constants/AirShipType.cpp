/*
 * Builds the list of airship ids from patterns, where each part listed takes the place of "#" and
 * "airship_" goes in front. So "march_#" with 2016-2021 stands for six ids, from
 * "airship_march_2016" to "airship_march_2021".
 */
#include "Game/Configuration/Constants/AirShipType.h"

#include "Game/Configuration/Constants/IdFamilies.h"

namespace Tarrowby {

// The first two families repeat the ids that have constants in the header. A new constant must be
// added here too, or All won't contain it.
std::vector<std::string> AirShipType::All() {
    static constexpr IdFamily FAMILIES[] = {
        {"#", "01, green_1, mystery, event_ftue, million_likes, zozivaduvuvire"},
        {"#", "tbsurge, christmas_2015, valentine_2016, valentines_2021, winter_holiday_2017, chineseny_2021"},
        {"january_#", "2017-2021, 01_2025, 02_2025"},
        {"february_#", "2017-2020"},
        {"march_#", "2016-2021"},
        {"april_#", "2016-2021"},
        {"may_#", "2016-2021"},
        {"june_#", "2016-2020"},
        {"july_#", "2016-2020, 01_2025, 02_2025, 03_2025, 04_2025"},
        {"august_#", "2016-2020"},
        {"september_#", "2016-2020"},
        {"october_#", "2016-2020"},
        {"november_#", "2016-2020"},
        {"december_#", "2016-2020, 2026"},
        {"#_2026", "anniversary, april_earthday, april_easter, bone, capybara, cinnamonRoll, googlePlayCupcake, "
                   "googlePlayDonut, halloween, hydrant, kingdom, nationalCandyDay, pastryPassChef, pastryPassRudo, "
                   "pastryPassJunior, pastryPassPenelope, pastryPassTwins, pumpkinDay, roadtrip, spaday, thanksgiving"},
    };
    // Each call builds a new vector.
    return IdsOf("airship_", FAMILIES);
}

}
