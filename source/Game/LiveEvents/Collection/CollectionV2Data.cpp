/*
 * Maps the designers' data for a collection onto its types, checks the required keys and decides
 * which rewards are shown as boxes. Describe ties each field to its key, while ReadRest stores
 * nothing and throws if a required key is absent. The box rule lives in the free function
 * IsRewardBundle, and a tier's info applies it to the ids of its own reward items.
 */
#include "Game/LiveEvents/Collection/CollectionV2Data.h"

#include "Game/Rewards/Tables/PayoutTables.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

// Throws if a key is missing or its value is null.
static void RequireKeys(const Dictionary &data, std::initializer_list<std::string_view> keys) {
    // Stops at the first key that fails, so the error names that one even if several are missing.
    for (const std::string_view key : keys)
        if (const Value *value = data.Find(key); !value || value->IsNull())
            throw MissingKeyError("The data of the collection has no \"" + std::string(key) + "\"");
}

std::optional<int32_t> CollectionV2Data::ChestOrdinalOf(int32_t tier) const {
    // The first entry wins if a tier is listed twice. With entries 0 to 1 and 2 to 3, tier 2 gives
    // 3 and tier 1 gives nullopt.
    const auto found = std::ranges::find(TierChestMap, tier, &TierChestOrdinal::Tier);
    return found == TierChestMap.end() ? std::nullopt : std::optional(found->ChestOrdinal);
}

void CollectionV2Data::ReadRest(const Dictionary &data) const {
    RequireKeys(
        data, {"popup_title_key", "popup_body_key", "popup_sprite_key", "popup_color_key", "welcome_banner_char_key"});
    // The map itself may be absent or null, but every entry in it needs both keys. The key
    // info_popup_step1_key isn't checked at all, which matches its optional field.
    if (const Value *chests = data.Find("tier_chest_sprite_map"); chests && !chests->IsNull())
        for (const Value &chest : chests->AsList())
            RequireKeys(chest.AsDictionary(), {"tier", "reward_container_ordinal"});
}

void CollectionV2RewardData::ReadRest(const Dictionary &data) const { RequireKeys(data, {"blockName", "variantName"}); }

bool CollectionV2CollectedStuffTierInfo::IsRewardBundle() const {
    return Tarrowby::IsRewardBundle(ItemIdsOf(RewardItemAmountByItemId));
}

std::string CollectionV2CollectedStuffTierInfo::ToString() const {
    return Format("[({0}->{1}/{2} - Object:{3}+{4})]", TierPreviousValue, TierNewValue, TierTargetValue, ObjectType,
                  ObjectVariant);
}

std::string CollectionV2CollectedStuff::ToString() const {
    std::vector<std::string> infos;
    for (const CollectionV2CollectedStuffTierInfo &info : CollectedStuffTierInfos)
        infos.push_back(info.ToString());
    return Format("TOTAL:{0} TIER_COUNT:{1} COLLECTED_STUFF_TIER_INFOS:{2}", TotalCollectedAmount, TierCount(),
                  Join(", ", infos));
}

std::vector<std::string> ItemIdsOf(const Kelvane::GemSdk::ItemMap &items) {
    std::vector<std::string> ids;
    for (const auto &[id, amount] : items)
        ids.push_back(id);
    return ids;
}

bool IsRewardBundle(const std::vector<std::string> &itemIds) {
    // No items means no box, and two or more mean a box whatever they are. Just a single item
    // needs the lookup below.
    if (itemIds.size() != 1)
        return itemIds.size() > 1;
    const ServiceRef<IRewardService> rewards;
    // Without the service the strategy is null, both casts give null, and the item counts as a
    // plain reward.
    const IRewardStrategy *strategy = rewards ? rewards->GetReward(itemIds.front()) : nullptr;
    return dynamic_cast<const ListPayoutTable *>(strategy) || dynamic_cast<const WeightedPayoutTable *>(strategy);
}

void TierChestOrdinal::Describe(TypeDescription<TierChestOrdinal> type) {
    type.Field<&TierChestOrdinal::Tier>("tier").Field<&TierChestOrdinal::ChestOrdinal>("reward_container_ordinal");
}
void CollectionV2Data::Describe(TypeDescription<CollectionV2Data> type) {
    type.Field<&CollectionV2Data::PopupTitleKey>("popup_title_key")
        .Field<&CollectionV2Data::PopupBodyKey>("popup_body_key")
        .Field<&CollectionV2Data::PopupSpriteKey>("popup_sprite_key")
        .Field<&CollectionV2Data::PopupColorKey>("popup_color_key")
        .Field<&CollectionV2Data::WelcomeBannerCharKey>("welcome_banner_char_key")
        .Field<&CollectionV2Data::InfoPopupStep1TextKey>("info_popup_step1_key")
        .Field<&CollectionV2Data::TierChestMap>("tier_chest_sprite_map");
}
void CollectionV2RewardData::Describe(TypeDescription<CollectionV2RewardData> type) {
    type.Field<&CollectionV2RewardData::BlockName>("blockName")
        .Field<&CollectionV2RewardData::VariantName>("variantName");
}

}
