#pragma once

#include "Engine/Services/Blocker.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/BindableComponents.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Selectable.h"

namespace MatchGame {
struct InputStateChangeEvent;
}

namespace Tarrowby {

// Buttons that are children of this object can be used only while the board waits for the player.
class InLevelStateButtonBlocker final : public Component {
public:
    static void Describe(TypeDescription<InLevelStateButtonBlocker> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnInputChange(MatchGame::InputStateChangeEvent &event);
    void OnLevelLoadComplete();
    void OnPostWinLevelFlow();
    void UpdateInteraction();

    std::vector<Ref<Button>> buttons;
    // True from the start of a level until the state of the input changes for the first time.
    bool isGameStarting = true;
    bool isGameOver = false;
    bool canInteract = true;
};

// After a win, covers the screen until the moves that were left have turned into points. A tap skips or speeds up the
// rest of this. Not shown at a player's first win, nor while the celebration itself waits for a tap.
class TapToSkipPanel final : public RectComponent, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<TapToSkipPanel> type);

protected:
    void OnCreated() override;

private:
    void OnTarrowbyBanner();
    void OnPostWinLevelFlow();
    void OnLevelWin() { Host()->SetActive(false); }
    void OnLevelUnloadComplete();
    void SetBoostersInteractable(bool interactable) const;

    // The boosters of both layouts, which can't be used after the win. Either may be null.
    Ref<CanvasGroup> igbPortraitGroup;
    Ref<CanvasGroup> igbLandscapeGroup;
};

// The menu over the board: sound, music and the way out. The game is paused while it is open. LevelCanvasView handles
// the back key.
class InLevelSettingsMenu final : public Norvex::AbstractBindableComponent {
public:
    bool IsOpen() const { return isOpen; }
    // A second call does nothing. The callbacks come when the menu has moved.
    void Open(const Action &onOpenComplete = {});
    void Close(const Action &onCloseComplete = {}) { InternalClose(true, onCloseComplete); }
    void ToggleOpen() { isOpen ? Close() : Open(); }

    void Bind() override {}
    // Closes the menu at once.
    void Unbind() override { InternalClose(false, {}); }

    static void Describe(TypeDescription<InLevelSettingsMenu> type);

private:
    void OnDisabled() override;
    // Without animate, onCloseComplete is not called.
    void InternalClose(bool animate, const Action &onCloseComplete);
    void EnableComponents(bool enable) const;
    // Decides whether the pet beside the board reacts to taps. Does nothing if the pet is no button.
    void SetPetInteractibility(bool interactibility) const;
    // Replaces the animation that is playing.
    void Animate(const AnimationClip &clip, const Action &onComplete);
    Routine WaitForAnimation(Action onComplete);

    // Active only while the menu is open.
    std::vector<Ref<SceneObject>> uiComponents;
    Ref<ClipPlayer> animationComponent;
    // For a device that can vibrate, on which the menu has one more switch.
    Ref<AnimationClip> showWithVibrationEnabledAnimationClip;
    Ref<AnimationClip> hideWithVibrationEnabledAnimationClip;
    Ref<AnimationClip> showWithVibrationDisabledAnimationClip;
    Ref<AnimationClip> hideWithVibrationDisabledAnimationClip;
    Ref<Norvex::BlockadeTypeBlocker> blockadeTypeBlocker;
    Ref<Norvex::SoundDefinition> showSoundDefinition;

    bool isOpen = false;
    Routine animation;
};

}
