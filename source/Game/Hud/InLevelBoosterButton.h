#pragma once

#include "Game/Boosters/BoosterSaleTag.h"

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
struct PurchaseBoosterFromPopup;

// One of the boosters that the player aims at the board. A tap arms it, and the board waits for a target; another tap
// puts it away. While one is armed, its siblings don't react. Without any left it leads to the store, and one
// that is bought there is armed as soon as play goes on.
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
    void SetOtherButtonsGrayOutState(bool greyedOut);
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

    void OnPurchaseBoosterFromPopup(PurchaseBoosterFromPopup &event);
    void OnCheckPendingToggle();
    Routine PendingToggle();
    void OnLevelUnloadComplete();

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
    // The same on the look of the armed button, if that has its own.
    Ref<Label> selectedItemCountText;
    Ref<SceneObject> selectedItemCountImage;
    // It costs nothing for the rest of the level.
    Ref<SceneObject> unlimitedImage;
    // In place of the number when there is none left.
    Ref<SceneObject> plusImage;
    // Takes the place of the plus.
    Ref<Image> saleTagImage;
    // Seen while it is armed.
    Ref<SceneObject> toggeledParticleEffect;
    Ref<Button> boosterButton;
    // Gets "Affirmative" while it is suggested, and "Negative" afterwards.
    Ref<Animator> suggestAnimator;
    // How it answers a tap that arms it or puts it away.
    EventList onToggled;
    // Puts it away.
    int32_t blockadeMask = 4;

    // It is armed.
    bool isEnabled = false;
    // It doesn't react, as another one is armed or the board is being shuffled.
    bool isGrayedOut = false;
    bool inputBlocked = false;
    bool shouldSuggest = false;
    bool isBound = false;
    // One has been bought.
    bool pendingToggle = false;
    Routine arming;
    BoosterSaleTag saleTag;
};

// The buttons of one layout.
class InLevelBoosterContainer final : public Norvex::AbstractBindableComponent {
public:
    std::vector<Ref<InLevelBoosterButton>> boosterButtons;

    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<InLevelBoosterContainer> type);

protected:
    void OnCreated() override;
};

}
