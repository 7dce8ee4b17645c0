#pragma once

#include "Engine/UI/Binding/BindableComponents.h"
#include "Engine/Utilities/Observable.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Text/Label.h"

namespace MatchGame {
class GenericAlert;
struct InputStateChangeEvent;
class ResolveEnd;
}

namespace Norvex {
struct StartBlockadeEvent;
}

namespace Tarrowby {

class IBooster;
struct BoosterUseStartEvent;

// One of the boosters that the player aims at the board. A tap arms it, and the board waits for a target; another tap
// puts it away. While one is armed, its siblings don't react. Without any left it leads to the store.
class InLevelBoosterButton final : public Norvex::AbstractBindableComponent {
public:
    const std::string &BoosterName() const { return boosterName; }
    Sprite *ActiveBoosterSprite() const { return activeBoosterSprite.Get(); }
    Button *BoosterButton() const { return boosterButton.Get(); }
    bool IsArmed() const { return isEnabled; }

    void OnClicked();

    void Toggle();
    // Silently, the armed state moves from one layout of the screen to the other.
    void ToggleBoosterButtonOn(bool dispatchSelectedEvent);
    void ToggleBoosterButtonOff(bool dispatchCanceledEvent);
    // Whether it was armed.
    bool PutAway();
    void SetGreyedOutState(bool greyedOut);
    // It draws the eye, as it would help now.
    void Suggest(bool suggest);
    void Refresh();

    // A level may not offer this booster: then the button is away.
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<InLevelBoosterButton> type);

protected:
    void OnCreated() override;

private:
    IBooster *Booster() const;
    int32_t Count() const;
    void ListenToStock(bool listens);
    void OnStockChanged(Norvex::Observable &) { Refresh(); }
    void SetOtherButtonsGrayOutState(bool greyedOut);

    void OnBoosterUseStart(BoosterUseStartEvent &event);
    void OnStartBlockade(Norvex::StartBlockadeEvent &event);
    void OnInputChange(MatchGame::InputStateChangeEvent &event);
    void OnLevelLoadComplete();
    void CancelSuggestion() { Suggest(false); }
    void OnGenericAlert(MatchGame::GenericAlert &command);
    void OnResolveEnd(MatchGame::ResolveEnd &command);

    // Its name in the player's wallet and in the events.
    std::string boosterName;
    Ref<Sprite> activeBoosterSprite;
    Ref<Image> boosterImage;
    Ref<Label> itemCountText;
    Ref<SceneObject> itemCountImage;
    // It costs nothing for the rest of the level.
    Ref<SceneObject> unlimitedImage;
    // In place of the number when there is none left.
    Ref<SceneObject> plusImage;
    // Seen while it is armed.
    Ref<SceneObject> toggeledParticleEffect;
    Ref<Button> boosterButton;
    // Gets "Affirmative" while it is suggested, and "Negative" afterwards.
    Ref<Animator> suggestAnimator;
    // How it answers a tap that arms it or puts it away, and one when there is none left.
    EventList onToggled;
    EventList onNoneLeft;
    // Puts it away.
    int32_t blockadeMask = 4;

    // It is armed.
    bool isEnabled = false;
    // It doesn't react, as another one is armed or the board is being shuffled.
    bool isGrayedOut = false;
    bool inputBlocked = false;
    bool shouldSuggest = false;
};

// The buttons of one layout.
class InLevelBoosterContainer final : public Component {
public:
    std::vector<Ref<InLevelBoosterButton>> boosterButtons;

    static void Describe(TypeDescription<InLevelBoosterContainer> type);

protected:
    void OnCreated() override;
};

}
