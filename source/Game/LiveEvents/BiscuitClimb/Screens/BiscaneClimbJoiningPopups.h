/*
 * Declares the popups for the invitation to a tier, the rivals and the rules. Each names its own
 * config type as the template argument of BiscaneClimbPopup and fills itself in Setup. The first
 * two also override Close and OnHideComplete, to end what they started.
 */
#pragma once

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerTokensBuilder.h"
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

// Declarations are enough here, since this header uses these types just through pointers,
// references and Ref.
class BaseBiscaneClimbUiFlow;
class SimpleTooltip;
struct EventTaskSequencerStateChangeEvent;

// Invites to a tier, or tells how long the pause after a loss still lasts. Joining leads on to the rules, the rivals
// and the path.
class BiscaneClimbStartPopup final : public BiscaneClimbPopup<BiscaneClimbStartPopupConfig> {
public:
    void Close() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<BiscaneClimbStartPopup> type);

protected:
    bool Setup() override;

private:
    void OnTaskStateChanged(const EventTaskSequencerStateChangeEvent &);
    void UpdateView();
    void UpdateTimerText();
    // Called by the button.
    void OptIn();
    // Takes the answer to OptIn's ping, and does nothing if the popup is closed or hiding by then.
    void OnConnectionPinged(bool connected);
    void OnOptInComplete(bool success);
    // Shows the error, and enables the join button again.
    void ShowError(std::string_view text);
    // Null without a climb or a fitting component.
    BaseBiscaneClimbUiFlow *FindFlow() const;

    Ref<SceneObject> lockedBackgroundObj;
    Ref<SceneObject> unlockedBackgroundObj;
    Ref<Label> winXLevelsLabel;
    // Its digits are passed to the translated body text, ahead of the number of levels to win.
    Color winXLevelsColor{1, 0, 1};
    Ref<SceneObject> bannerTimerObj;
    Ref<Label> bannerTimerLabel;
    Ref<SceneObject> lockedTimerObj;
    // Gets the same text as bannerTimerLabel, but is meant for the locked state.
    Ref<Label> lockedTimerCopyLabel;
    Ref<Button> optInButton;
    Ref<Label> optInButtonLabel;
    Ref<Label> titleLabel;
    Ref<SimpleTooltip> simpleErrorTooltip;
    Ref<Label> simpleErrorTooltipLabel;
    Ref<SceneObject> tiersParentObj;
    // Plays for ordinary tiers, while tier4Animation plays for the champions' tier.
    Ref<ClipPlayer> tier3Animation;
    Ref<AnimationClip> biscanesBouncing3;
    Ref<SceneObject> championParentObj;
    Ref<ClipPlayer> tier4Animation;
    Ref<AnimationClip> biscanesBouncing4;
    Ref<SceneObject> limitedStickerObj;
    Ref<SceneObject> championGateObj;
    Ref<Animator> chefAnimator;

    // Holds the subscription that Setup adds and Close removes.
    Norvex::BusHandlers handlers;
};

// Shows the player's rivals, who appear one after the other.
class BiscaneClimbFindingPlayersPopup final : public BiscaneClimbPopup<BiscaneClimbFindingPlayersPopupConfig> {
public:
    void Close() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<BiscaneClimbFindingPlayersPopup> type);

protected:
    bool Setup() override;

private:
    // Raises the count and rewrites the label, once per call from the tokens builder.
    void OnTokenSpawned();

    Ref<Label> titleLabel;
    Ref<Label> playersLoadedLabel;
    Ref<BiscaneClimbPlayerTokensBuilder> biscaneClimbPlayerTokensBuilder;
    Ref<SceneObject> continueButtonObj;
    Ref<BiscaneClimbPlayerToken> mainBiscaneClimbPlayerToken;
    std::vector<Ref<RewardItem>> rewardItems;

    // Includes the player's own token.
    int32_t numTokensSpawned = 1;
};

// The rules, in three rows.
class BiscaneClimbInfoPopup final : public BiscaneClimbPopup<BiscaneClimbInfoPopupConfig> {
public:
    // One row, with a picture for each setting of the golden keys.
    struct BiscaneClimbInstruction {
        Ref<SceneObject> GoldenKeysEnabledImageObj;
        Ref<SceneObject> GoldenKeysDisableImageObj;
        Ref<Label> InstructionLabel;

        static void Describe(TypeDescription<BiscaneClimbInstruction> type);
    };

    static void Describe(TypeDescription<BiscaneClimbInfoPopup> type);

protected:
    bool Setup() override;

private:
    BiscaneClimbInstruction instructionOne;
    BiscaneClimbInstruction instructionTwo;
    BiscaneClimbInstruction instructionThree;
    Ref<Label> titleLabel;
};

}
