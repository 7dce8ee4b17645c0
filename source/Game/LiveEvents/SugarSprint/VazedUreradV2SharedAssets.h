#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"

#include <vector>

namespace Hostside {
class Material;
class Sprite;
}

namespace Tarrowby {

class VazedUreradV2QuestModel;

// The pictures and colours of the races, for all screens of the sprint. The last entry of a list is also used for all
// later races.
class VazedUreradV2SharedAssets final : public DataAsset {
public:
    Hostside::Sprite *TrophySprite(int32_t index) const;
    Color TierColor(int32_t index) const;
    // The colour of races that are still to come.
    Color InactiveTierColor(int32_t index) const;

    Hostside::Sprite *CurrentTrophySprite(const VazedUreradV2QuestModel &model) const;
    Color CurrentTierColor(const VazedUreradV2QuestModel &model) const;
    Hostside::Material *CurrentTierTextOutlineMaterial(const VazedUreradV2QuestModel &model) const;

    // Ranks count from 0.
    Color RankColor(int32_t rank) const;
    // The colour of ranks without a prize.
    Color DefaultRankColor() const { return rankColors.empty() ? Color::White : rankColors.back(); }

    static void Describe(TypeDescription<VazedUreradV2SharedAssets> type);

private:
    std::vector<Ref<Hostside::Sprite>> trophySprites;
    std::vector<Color> tierColors, inactiveTierColors;
    std::vector<Ref<Hostside::Material>> tierTextOutlineMaterials;
    std::vector<Color> rankColors;
};

}
