#pragma once

#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpPopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

class StandardizedMultiplierProgressionBarView;

// Below the steps of the page that explains a ranking, as what is counted brings it along: one more thing to know.
class LeaderboardEventGemPvpInfoBottomContainer : public Component {
public:
    void Initialize(ILeaderboardEventGemPvpProgressCoordinator &coordinator);
    static void Describe(TypeDescription<LeaderboardEventGemPvpInfoBottomContainer> type);

protected:
    virtual void SetupProgressDescription(ILeaderboardEventGemPvpProgressCoordinator &coordinator);
    virtual void SetupProgressImage(ILeaderboardEventGemPvpProgressCoordinator &coordinator);

    Ref<Label> descriptionText;
    Ref<SceneObject> progressObject;
};

// What the next win in a row would bring.
class LeaderboardMultiplierGemPvpInfoBottomContainer final : public LeaderboardEventGemPvpInfoBottomContainer {
public:
    static void Describe(TypeDescription<LeaderboardMultiplierGemPvpInfoBottomContainer> type);

protected:
    void SetupProgressImage(ILeaderboardEventGemPvpProgressCoordinator &coordinator) override;

private:
    Ref<StandardizedMultiplierProgressionBarView> multiplierBar;
};

// The gift that the contest for super rainbow cakes begins with. Without one it is empty.
class RainbowCakeLeaderboardGemPvpInfoBottomContainer final : public LeaderboardEventGemPvpInfoBottomContainer {
public:
    static void Describe(TypeDescription<RainbowCakeLeaderboardGemPvpInfoBottomContainer> type);

protected:
    void SetupProgressDescription(ILeaderboardEventGemPvpProgressCoordinator &coordinator) override;
    void SetupProgressImage(ILeaderboardEventGemPvpProgressCoordinator &coordinator) override;

private:
    Ref<Image> startRewardImage;
};

// How a ranking works.
class LeaderboardEventGemPvpInfoPopup final
    : public LeaderboardEventGemPvpPopup<LeaderboardEventGemPvpInfoPopupConfig> {
public:
    void OnHideComplete() override;
    // For the end of its clips.
    void OnLeaderboardEventGemPvpInfoShowComplete() {}
    std::string GetPopupCd(std::string_view) const override { return "Leaderboard InfoPopup"; }

    static void Describe(TypeDescription<LeaderboardEventGemPvpInfoPopup> type);

protected:
    void Initialize() override;

private:
    Ref<Label> titleText;
    Ref<Label> infoOneText, infoTwoText, infoThreeText;
    Ref<Image> infoOneImage, infoTwoImage, infoThreeImage;
    Ref<Transform> infoVfxParent, bottomContainerParent;

    Ref<SceneObject> instantiatedBottomContainer, instantiatedInfoVfx;
};

}
