/*
 * Fills an offer from a configuration object. The four numbers share one lenient conversion, while
 * the two ids are read as converted text.
 */
#include "Game/EventKit/Pvp/PVPOfferData.h"

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

void PVPOfferData::FromObject(const Value &value) {
    const Norvex::ConfigReader reader(value);
    const auto read = [&reader](std::string_view key, int32_t &number) {
        reader.ReadWith(key, [&number](const Value &entry) {
            // An entry that can't become text, or whose text is no number, such as "abc",
            // overwrites the field with 0.
            number = TryParse<int32_t>(TryConvert<std::string>(entry).value_or("")).value_or(0);
        });
    };
    read("numBuys", numBuys);
    read("hoursRemaining", hoursRemaining);
    read("maxRank", maxRank);
    read("minRank", minRank);
    reader.Read("storeItem", storeItemId, Norvex::As::ConvertedText)
        .Read("playerState", playerState, Norvex::As::ConvertedText);
}

}
