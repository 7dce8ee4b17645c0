#pragma once

#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpPopup.h"

#include "Engine/Sound/SoundDefinition.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class MinorRewardFlowContainer;
class RequestPlayLevelPopupComponent;

// Invites the player to the ranking, or to fulfil its prerequisite first.
class LeaderboardEventGemPvpStartPopup : public LeaderboardEventGemPvpPopup<LeaderboardEventGemPvpStartPopupConfig> {
public:
    static constexpr std::string_view PRE_REQ_BUTTON_KEY = "all_Play";
    static constexpr std::string_view NO_PRE_REQ_BUTTON_KEY = "all_Continue";

    // The action of the popup's main button.
    void Affirmative() override { OnPlayButtonClick(); }
    virtual void OnPlayButtonClick();
    std::string GetPopupCd(std::string_view) const override { return "Leaderboard StartPopup"; }

    static void Describe(TypeDescription<LeaderboardEventGemPvpStartPopup> type);

protected:
    void Initialize() override;

    Ref<Image> progressImage;

private:
    Ref<Label> titleText, descriptionText, buttonText;
    Ref<Image> backgroundImage;
    Ref<RequestPlayLevelPopupComponent> requestPlayLevelPopupComponent;
};

// The start popup of the contest for super rainbow cakes. It gives the player such a cake, even if he just closes it.
class RainbowCakeLeaderboardGemPvpStartPopup final : public LeaderboardEventGemPvpStartPopup {
public:
    void OnPlayButtonClick() override;
    void Close() override;

    static void Describe(TypeDescription<RainbowCakeLeaderboardGemPvpStartPopup> type);

protected:
    void Initialize() override;

private:
    RainbowCakeLeaderboardGemPvpModel *Contest() const;
    // The reward that this popup gives. Nullopt once the player has it.
    std::optional<Norvex::RewardModel> AvailableStartReward() const;
    void Grant(const Norvex::RewardModel &reward) const;
    void StopSounds() const;

    Ref<MinorRewardFlowContainer> minorRewardFlowContainer;
    // The swirl sound plays while this object is active.
    Ref<SceneObject> swirlSoundPlayer;
    Ref<Norvex::SoundDefinition> humSound;
};

}
