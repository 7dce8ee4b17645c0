#pragma once

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Adverts/VideoAdsConfigV2.h"

#include "Engine/Rewards/RewardSource.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

// Decides whether an advert may play at one placement, and what the player gets for it. Designers author one handler
// for each placement; the service works with copies.
class AbstractVideoAdPropertyHandler : public DataAsset,
                                       public Norvex::IRewardSource,
                                       public virtual IPlacementHandler {
public:
    const std::string &Placement() const { return placement; }
    // One of VideoAdsType.
    const std::string &VideoType() const { return videoType; }
    // Null before Initialize.
    const std::optional<VideoAdsConfigV2::Properties> &Properties() const { return properties; }
    const std::optional<VideoAdsConfigV2::GlobalLimit> &GlobalLimit() const { return globalLimit; }
    // By placement: whether developers force its adverts on.
    static std::map<std::string, bool, std::less<>> &ForceAdPlacement();

    // The rewards of its adverts since the placement was chosen, whether paid at once or kept until they are taken.
    const Norvex::RewardModels &GrantedRewards() const { return grantedRewards; }
    Dictionary PropertiesData() const override { return properties ? properties->Data : Dictionary(nullptr); }
    // Called whenever the service chooses this handler's placement.
    virtual void Initialize(const VideoAdsConfigV2::Properties &propertiesConfig,
                            const VideoAdsConfigV2::GlobalLimit *globalLimitConfig);
    virtual bool CanPlay() = 0;
    // Grants the rewards for one watched advert. The player may have watched it long before this call.
    virtual void GrantRewards() = 0;
    virtual void Reset() { grantedRewards.clear(); }

    std::optional<std::string> DisplayName() const override { return std::nullopt; }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

    static void Describe(TypeDescription<AbstractVideoAdPropertyHandler> type);

protected:
    // Reads the settings that only this placement has.
    virtual void ParseData(const Dictionary &data) = 0;

    const VideoAdsConfigV2 *videoAdsConfig = nullptr;
    std::optional<VideoAdsConfigV2::Properties> properties;
    std::optional<VideoAdsConfigV2::GlobalLimit> globalLimit;
    Norvex::RewardModels grantedRewards;

private:
    std::string placement;
    std::string videoType;
};

}
