#pragma once

#include "Engine/UI/Tutorials/CutoutScrimBinding.h"
#include "Hostside/Canvas/Selectable.h"

// The guides that show a new player where the profile is edited.
namespace Tarrowby {

class GenericTooltip;

enum class PlayerProfileFtueState : int32_t { NONE, EDIT_PROFILE, EDIT_NAME, EDIT_ICON, COMPLETE };

// The base of the guides on the profile's card and in the profile's editor. Neither appears again once the player has
// saved the profile, or has finished the editor's guide.
class PlayerProfileAbstractFtueController : public Component {
public:
    virtual bool CanShowFtue() const;
    virtual void TryShowFtue() {}
    virtual void ResetFtue() {}
    virtual void TransitionToState(PlayerProfileFtueState newState) { state = newState; }
    // Ignores a number that is no state.
    void TransitionToState(int32_t newState);

    static void Describe(TypeDescription<PlayerProfileAbstractFtueController> type);

protected:
    void HideScrim() const;
    void AddCutouts(const std::vector<Ref<Image>> &images) const;
    void RemoveCutouts(const std::vector<Ref<Image>> &images) const;

    Ref<Norvex::CutoutScrimBinding> cutoutScrimBinding;
    PlayerProfileFtueState state = PlayerProfileFtueState::NONE;
};

// The guide on the profile's card: an arrow that bobs beside the edit button. The first tap, whatever it hits, hides
// the guide until the card is displayed again. Its scrim must let taps through.
class PlayerProfileCardFtueController final : public PlayerProfileAbstractFtueController {
public:
    using PlayerProfileAbstractFtueController::TransitionToState;

    bool CanShowFtue() const override;
    void TryShowFtue() override;
    void ResetFtue() override { TransitionToState(PlayerProfileFtueState::NONE); }
    void TransitionToState(PlayerProfileFtueState newState) override;

    static void Describe(TypeDescription<PlayerProfileCardFtueController> type);

private:
    void OnUpdate() override;
    void OnDisabled() override;
    Routine Bob();

    Ref<Button> editProfileButton;
    Ref<Image> editProfileFTUEArrowImage;
    Ref<SceneObject> editProfileFTUEArrow;
    // The arrow bobs between its resting position and the height of this object.
    Ref<RectTransform> tweenDestination;

    Routine arrowTween;
    std::optional<Vector2> arrowRestsAt;
};

// The guide in the editor: first the name, then the pictures. A tap anywhere goes on; a tap on a highlighted control
// also uses that control.
class PlayerProfileEditPopupFtueController final : public PlayerProfileAbstractFtueController {
public:
    using PlayerProfileAbstractFtueController::TransitionToState;

    static constexpr std::string_view EDIT_NAME = "pp_TooltipName";
    static constexpr std::string_view CHOOSE_AVATAR_AND_FRAME = "pp_TooltipChoose";

    bool CanShowFtue() const override;
    void TryShowFtue() override;
    void ResetFtue() override { TransitionToState(PlayerProfileFtueState::EDIT_PROFILE); }
    void TransitionToState(PlayerProfileFtueState newState) override;

    static void Describe(TypeDescription<PlayerProfileEditPopupFtueController> type);

private:
    void ShowNameStep();
    void ShowIconStep();
    void ShowStep(RectTransform &target, bool isBelow, std::string_view textKey, const std::vector<Ref<Image>> &lit,
                  PlayerProfileFtueState next);
    void End();

    Ref<GenericTooltip> ftueTooltip;
    Ref<Button> tapToContinueButton;
    Ref<RectTransform> editNameTooltipTarget;
    std::vector<Ref<Image>> editNameFtueImages;
    Ref<RectTransform> editIconTooltipTarget;
    std::vector<Ref<Image>> editIconFtueImages;
};

}
