#pragma once

#include "Game/UI/BasePopup.h"

#include "Engine/Rewards/RewardModel.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

class IVideoAdPlacement {
public:
    virtual ~IVideoAdPlacement() = default;
    virtual int32_t Id() const = 0;
    virtual std::string Zone() const = 0;
    virtual const Norvex::RewardModel &Reward() const = 0;
};

struct VideoAdPopupConfig : Norvex::PopupConfig {
    VideoAdPopupConfig() = default;
    VideoAdPopupConfig(std::string identifier, std::shared_ptr<const IVideoAdPlacement> placement)
        : placement(std::move(placement)), identifier(std::move(identifier)) {}
    static void Describe(TypeDescription<VideoAdPopupConfig> type);

    std::shared_ptr<const IVideoAdPlacement> placement;
    std::string identifier;
};

// A popup that shows an advert within itself. A button for skipping the advert comes late, if there is one.
class VideoAdPopup : public BasePopup<VideoAdPopupConfig> {
public:
    using IAdPlacement = IVideoAdPlacement;
    // The settings of the adverts, for a root of the configuration to implement. Without them, the skip button appears
    // at once.
    class IVideoAdsConfig {
    public:
        virtual ~IVideoAdsConfig() = default;
        // The seconds until the button for skipping the advert appears.
        virtual int32_t TimeoutDuration() const = 0;
        virtual std::vector<const IAdPlacement *> Placements() const = 0;
    };

    void Skip() { Affirmative(); }

    static void Describe(TypeDescription<VideoAdPopup> type);

protected:
    bool Setup() override;
    virtual void DisplayVideoAd() = 0;

private:
    void ShowSkipButton() { skipButton->SetActive(true); }

    Ref<SceneObject> skipButton;
    Routine timeout;
};

}
