#include "Engine/Rewards/RewardInfo.h"

namespace Norvex {

void RewardInfoData::FromObject(const Value &value) {
    const ConfigReader reader(value);
    if (const Value *type = reader.Find("type"))
        Key = Convert<std::string>(*type);
    reader.Read("value", Quantity).Read("amount", Quantity);
    if (const Value *data = reader.Find("data"))
        Data = data->IsDictionary() ? data->AsDictionary() : nullptr;
}

void RewardInfo::FromObject(const Value &value) {
    const ConfigReader reader(value);
    const Value *entries = reader.Find("rewards");
    if (!entries || !(entries->IsList() || entries->IsDictionary()))
        return;
    rewards.clear();
    if (entries->IsList()) {
        for (const Value &entry : entries->AsList())
            rewards.emplace_back().FromObject(entry);
    } else {
        for (const auto &[name, entry] : entries->AsDictionary())
            rewards.emplace_back().FromObject(entry);
    }
}

}
