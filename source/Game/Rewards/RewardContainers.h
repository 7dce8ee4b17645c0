#pragma once

#include "Engine/Rewards/RewardSetData.h"

#include <map>

// The pictures of the chests that rewards come in.
namespace Tarrowby {

class RewardContainerSet;

// Returns the pictures of the set that the live configuration has chosen.
class RewardContainerProvider final : public DataAsset {
public:
    enum class ContainerTier : int32_t { Default = -1, Gold, Silver, Bronze };
    static constexpr int32_t DEFAULT_CONTAINER_TIER = -1;

    struct ContainerSprites {
        Ref<Sprite> spriteClosed;
        Ref<Sprite> spriteOpen;

        static void Describe(TypeDescription<ContainerSprites> type);
    };

    const ContainerSprites &GetContainerSprites(ContainerTier tier);
    Sprite *GetContainerOpenSprite(ContainerTier tier) { return GetContainerSprites(tier).spriteOpen.Get(); }
    Sprite *GetContainerClosedSprite(ContainerTier tier) { return GetContainerSprites(tier).spriteClosed.Get(); }
    void SetContainerSprites(Norvex::RewardSetData &rewardSetData, ContainerTier tier);

    // Converts a rank: the first three have a tier each, all others the default.
    static ContainerTier OrdinalToContainerTier(int32_t ordinal) {
        return ordinal >= 1 && ordinal <= 3 ? ContainerTier(ordinal - 1) : ContainerTier::Default;
    }
    const ContainerSprites &GetContainerSpritesOrdinal(int32_t ordinal) {
        return GetContainerSprites(OrdinalToContainerTier(ordinal));
    }
    Sprite *GetContainerOpenSpriteOrdinal(int32_t ordinal) {
        return GetContainerSpritesOrdinal(ordinal).spriteOpen.Get();
    }
    Sprite *GetContainerClosedSpriteOrdinal(int32_t ordinal) {
        return GetContainerSpritesOrdinal(ordinal).spriteClosed.Get();
    }
    void SetContainerSpritesOrdinal(Norvex::RewardSetData &rewardSetData, int32_t ordinal) {
        SetContainerSprites(rewardSetData, OrdinalToContainerTier(ordinal));
    }

    // Empty if the text is not the number of a tier.
    static std::optional<ContainerTier> TryGetContainerTierFromString(std::string_view text);

    static void Describe(TypeDescription<RewardContainerProvider> type);

private:
    void TryInitialize();

    Ref<RewardContainerSet> defaultRewardContainerSet;
    std::vector<Ref<RewardContainerSet>> alternateContainerSets;

    std::map<std::string, Ref<RewardContainerSet>> alternateContainerSetDict;
    bool initialized = false;
};

class RewardContainerSet final : public DataAsset {
public:
    const std::string &Id() const { return id; }
    // Returns the sprites of the tier, or the default ones if the set doesn't have that tier.
    const RewardContainerProvider::ContainerSprites &
    GetContainerSprites(RewardContainerProvider::ContainerTier tier) const;

    static void Describe(TypeDescription<RewardContainerSet> type);

private:
    std::string id;
    RewardContainerProvider::ContainerSprites defaultContainerSprites;
    // The sprites for each tier, gold first.
    std::vector<RewardContainerProvider::ContainerSprites> tierSprites;
};

}
