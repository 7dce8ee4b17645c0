/*
 * Picks the trophy, colours and text material of a race, or the colour of a rank, from lists held
 * in the asset. Each lookup goes through LookOf with its own default, and the Current functions
 * only put in the model's task index.
 */
#include "Game/LiveEvents/SugarSprint/VazedUreradV2SharedAssets.h"

#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Material.h"

namespace Tarrowby {

// The type_identity_t keeps defaultLook out of type deduction, so T comes from the list alone and
// callers can pass nullptr for a list of Refs.
template <typename T>
static T LookOf(const std::vector<T> &looks, int32_t index, const std::type_identity_t<T> &defaultLook) {
    return EventTaskSequencerUtils::GetDataFromIndex(looks, index, defaultLook);
}

Sprite *VazedUreradV2SharedAssets::TrophySprite(int32_t index) const {
    return LookOf(trophySprites, index, nullptr).Get();
}
Color VazedUreradV2SharedAssets::TierColor(int32_t index) const { return LookOf(tierColors, index, Color::White); }
Color VazedUreradV2SharedAssets::InactiveTierColor(int32_t index) const {
    return LookOf(inactiveTierColors, index, Color::White);
}
// Rank 1 from the model's GetPlayerLeaderboardRank is index 0 here, so callers must subtract one.
Color VazedUreradV2SharedAssets::RankColor(int32_t rank) const { return LookOf(rankColors, rank, DefaultRankColor()); }

Sprite *VazedUreradV2SharedAssets::CurrentTrophySprite(const VazedUreradV2QuestModel &model) const {
    return TrophySprite(model.TaskIndex());
}
Color VazedUreradV2SharedAssets::CurrentTierColor(const VazedUreradV2QuestModel &model) const {
    return TierColor(model.TaskIndex());
}
Material *VazedUreradV2SharedAssets::CurrentTierTextOutlineMaterial(const VazedUreradV2QuestModel &model) const {
    return LookOf(tierTextOutlineMaterials, model.TaskIndex(), nullptr).Get();
}

// As a static member it may take pointers to the private lists.
void VazedUreradV2SharedAssets::Describe(TypeDescription<VazedUreradV2SharedAssets> type) {
    using Self = VazedUreradV2SharedAssets;
    type.Base<DataAsset>()
        .Fields<&Self::trophySprites, &Self::tierColors, &Self::inactiveTierColors, &Self::tierTextOutlineMaterials,
                &Self::rankColors>();
}
DESCRIBED_TYPE(VazedUreradV2SharedAssets, "Tarrowby.VazedUreradV2SharedAssets")

}
