/*
 * Turns the configuration of a ladder sale into ladders and their bundles. LadderData reads the
 * type once and hands it to each bundle, then lets the bundle read its own entry, and sorts the
 * result by index. ManualLadderData first makes sure that there is a start index and leaves the
 * rest to LadderData. Input of the wrong shape is skipped, so whatever the object held before
 * stays in place.
 */
#include "Game/LiveEvents/LadderSales/LadderData.h"

#include "Game/Rewards/RewardModelExposedData.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

namespace Tarrowby {

DESCRIBED_ENUM(LadderType, "Tarrowby.LadderType", {"Initial", LadderType::Initial}, {"Repeated", LadderType::Repeated},
               {"Manual", LadderType::Manual})
DESCRIBED_ENUM(LadderTierItemCategory, "Tarrowby.LadderTierItemCategory", {"Free", LadderTierItemCategory::Free},
               {"SoftStoreItem", LadderTierItemCategory::SoftStoreItem},
               {"HardStoreItem", LadderTierItemCategory::HardStoreItem})

// Reads the name of an enum's member, in small or capital letters, or any number.
template <typename E>
static std::optional<int32_t> ParseMember(const Value &value) {
    const std::string text = value.IsNull() ? "" : ToLower(TryConvert<std::string>(value).value_or(""));
    for (const EnumType::Item &member : EnumType::Of<E>().Items())
        if (ToLower(member.name) == text)
            return member.number;
    // The number isn't checked against the enum's members: 7 is returned as 7. Callers that switch
    // over the result need a branch for unknown values.
    return TryParse<int32_t>(text);
}

std::optional<int32_t> LadderData::ParseLadderType(const Value &value) { return ParseMember<LadderType>(value); }

void LadderTierData::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    const Dictionary tier = value.AsDictionary();
    // A missing or unreadable setting keeps the value that the bundle already has, for a new one
    // that of the header.
    if (const auto id = Lenient<std::string>(tier, "storeItemId"))
        storeItemId = *id;
    if (const auto category = ParseMember<LadderTierItemCategory>(ValueAt(tier, "itemCategory")))
        itemCategory = LadderTierItemCategory(*category);
    if (const Value given = ValueAt(tier, "rewards"); given.IsList()) {
        // Rewards are replaced as a whole, so that reading a bundle twice doesn't double them.
        rewards.clear();
        for (const Value &each : given.AsList()) {
            RewardModelExposedData reward;
            reward.FromObject(each);
            rewards.push_back(reward);
        }
    }
}

void LadderData::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    const Dictionary ladder = value.AsDictionary();
    const auto type = LadderType(ParseLadderType(ValueAt(ladder, "ladderType")).value_or(int32_t(LadderType::Initial)));
    const Dictionary tiers = DictionaryAt(ladder, "ladderTiers");
    if (!tiers)
        return;
    LadderTiers.clear();
    for (const auto &[key, entry] : tiers) {
        const std::optional<int32_t> index = TryParse<int32_t>(key);
        if (!index) {
            // One bad key costs only its own bundle. The others keep their indexes, which may then
            // have a gap.
            Norvex::Services::GetLogger(Type::Of<LadderData>())
                .Error("LadderData FromObject could not parse {0} as int! Skipping", key);
            continue;
        }
        const auto tier = std::make_shared<LadderTierData>();
        tier->SetIndex(*index);
        tier->SetLadderType(type);
        tier->FromObject(entry);
        LadderTiers.push_back(tier);
    }
    // The keys are text, in whose order "10" may come before "2", so the bundles are sorted by the
    // parsed number.
    std::ranges::stable_sort(LadderTiers, {}, [](const Tier &tier) { return tier->Index(); });
}

void ManualLadderData::FromObject(const Value &value) {
    // Without a start index nothing is read. A new ladder then stays empty, with an EndIndex of 0
    // + 0 - 1 = -1, and so holds no index of the sale.
    const auto start = value.IsDictionary() ? Lenient<int32_t>(value.AsDictionary(), "startIndex") : std::nullopt;
    if (!start)
        return;
    LadderData::FromObject(value);
    StartIndex = *start;
}

}
