/*
 * Looks for the backend's field names first and the game's own second, field by field, so {"type":
 * "Coins", "quantity": 5} is read as 5 Coins.
 */
#include "Engine/Rewards/RewardInfo.h"

namespace Norvex {

void RewardInfoData::FromObject(const Value &value) {
    const ConfigReader reader(value);
    // Accepts the game's own names, "key" and "quantity", too.
    reader.Read(reader.Find("type") ? "type" : "key", Key);
    if (reader.Find("value") || reader.Find("amount"))
        reader.ReadEither("value", "amount", Quantity);
    else
        reader.Read("quantity", Quantity);
    // Data of another kind clears the field, while missing data leaves it unchanged.
    if (const Value *data = reader.Find("data"))
        Data = data->IsDictionary() ? data->AsDictionary() : nullptr;
}

void RewardInfo::FromObject(const Value &value) {
    ConfigReader(value).ReadWith("rewards", [this](const Value &entries) {
        if (!entries.IsDictionary())
            return ConfigReader::Into(entries, rewards);
        // Reading again replaces the earlier rewards instead of adding to them.
        rewards.clear();
        for (const auto &[name, entry] : entries.AsDictionary())
            rewards.emplace_back().FromObject(entry);
    });
}

}
