#pragma once

#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpPopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

class StandardizedMultiplierProgressionBarView;

// An extra hint below the steps that explain a ranking. It depends on what is counted.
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

// Shows what the next win in a row would bring.
class LeaderboardMultiplierGemPvpInfoBottomContainer final : public LeaderboardEventGemPvpInfoBottomContainer {
public:
    static void Describe(TypeDescription<LeaderboardMultiplierGemPvpInfoBottomContainer> type);

protected:
    void SetupProgressImage(ILeaderboardEventGemPvpProgressCoordinator &coordinator) override;

private:
    Ref<StandardizedMultiplierProgressionBarView> multiplierBar;
};

// Shows the gift that the contest for super rainbow cakes begins with. Empty if there is none.
class RainbowCakeLeaderboardGemPvpInfoBottomContainer final : public LeaderboardEventGemPvpInfoBottomContainer {
public:
    static void Describe(TypeDescription<RainbowCakeLeaderboardGemPvpInfoBottomContainer> type);

protected:
    void SetupProgressDescription(ILeaderboardEventGemPvpProgressCoordinator &coordinator) override;
    void SetupProgressImage(ILeaderboardEventGemPvpProgressCoordinator &coordinator) override;

private:
    Ref<Image> startRewardImage;
};

// Explains how a ranking works.
class LeaderboardEventGemPvpInfoPopup final
    : public LeaderboardEventGemPvpPopup<LeaderboardEventGemPvpInfoPopupConfig> {
public:
    void OnHideComplete() override;
    // Called at the end of the popup's clips.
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
