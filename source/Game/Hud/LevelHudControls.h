#pragma once

#include "Engine/Services/Blocker.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/BindableComponents.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"

namespace MatchGame {
struct InputStateChangeEvent;
}

namespace Tarrowby {

// The buttons below it can be used only while the board waits for the player.
class InLevelStateButtonBlocker final : public Component {
public:
    static void Describe(TypeDescription<InLevelStateButtonBlocker> type);

protected:
    void OnCreated() override;

private:
    void OnInputChange(MatchGame::InputStateChangeEvent &event);
    void OnLevelLoadComplete();
    void OnPostWinLevelFlow();
    void UpdateInteraction();

    std::vector<Ref<Button>> buttons;
    // Until the first change of the input in a level.
    bool isGameStarting = true;
    bool isGameOver = false;
    bool canInteract = true;
};

// Covers the screen while the moves that are left after a win turn into points. A tap skips the rest of that, except
// for players who see it for the first time.
class TapToSkipPanel final : public RectComponent, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<TapToSkipPanel> type);

protected:
    void OnCreated() override;

private:
    void OnPostWinLevelFlow();
    void OnLevelWin() { Host()->SetActive(false); }
};

// The menu over the board: sound, music and the way out. The game is paused while it is open.
class InLevelSettingsMenu final : public Norvex::AbstractBindableComponent {
public:
    bool IsOpen() const { return isOpen; }
    // Again does nothing. The callbacks come when the menu has moved.
    void Open(const Action &onOpenComplete = {});
    void Close(const Action &onCloseComplete = {});

    void Bind() override {}
    // Closes it at once.
    void Unbind() override;

    static void Describe(TypeDescription<InLevelSettingsMenu> type);

private:
    void EnableComponents(bool enable) const;
    // In place of what is played now.
    void Animate(const AnimationClip &clip, const Action &onComplete);
    Routine WaitForAnimation(Action onComplete);

    // Active only while it is open.
    std::vector<Ref<SceneObject>> uiComponents;
    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> showAnimationClip;
    Ref<AnimationClip> hideAnimationClip;
    Ref<Norvex::BlockadeTypeBlocker> blockadeTypeBlocker;
    Ref<Norvex::SoundDefinition> showSoundDefinition;

    bool isOpen = false;
    Routine animation;
};

}
