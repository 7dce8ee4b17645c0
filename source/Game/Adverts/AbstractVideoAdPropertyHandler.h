#pragma once

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Adverts/VideoAdsConfigV2.h"

#include "Engine/Rewards/RewardSource.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

// Decides whether an advert may play at one placement, and what the player gets for it. Designers author one for each;
// the service works with copies.
class AbstractVideoAdPropertyHandler : public DataAsset,
                                       public Norvex::IRewardSource,
                                       public virtual IPlacementHandler {
public:
    const std::string &Placement() const { return placement; }
    // See VideoAdsType.
    const std::string &VideoType() const { return videoType; }
    // None before Initialize.
    const std::optional<VideoAdsConfigV2::Properties> &Properties() const { return properties; }
    const std::optional<VideoAdsConfigV2::GlobalLimit> &GlobalLimit() const { return globalLimit; }
    // Where developers force adverts on, by placement.
    static std::map<std::string, bool, std::less<>> &ForceAdPlacement();

    // By its adverts since the placement was chosen: what the player got at once, and what somebody takes for him.
    const Norvex::RewardModels &GrantedRewards() const { return grantedRewards; }
    Dictionary PropertiesData() const override { return properties ? properties->Data : Dictionary(nullptr); }
    // Whenever the placement is chosen.
    virtual void Initialize(const VideoAdsConfigV2::Properties &propertiesConfig,
                            const VideoAdsConfigV2::GlobalLimit *globalLimitConfig);
    virtual bool CanPlay() = 0;
    // The advert has been watched, perhaps long ago.
    virtual void GrantRewards() = 0;
    virtual void Reset() { grantedRewards.clear(); }

    std::optional<std::string> DisplayName() const override { return std::nullopt; }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

    static void Describe(TypeDescription<AbstractVideoAdPropertyHandler> type);

protected:
    // What only this placement knows of.
    virtual void ParseData(const Dictionary &data) = 0;

    // For subclasses.
    const VideoAdsConfigV2 *videoAdsConfig = nullptr;
    std::optional<VideoAdsConfigV2::Properties> properties;
    std::optional<VideoAdsConfigV2::GlobalLimit> globalLimit;
    Norvex::RewardModels grantedRewards;

private:
    std::string placement;
    std::string videoType;
};

}
