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

// The button of a booster that the player aims at the board. A tap arms the booster, and another puts it away. While it
// is armed, the other boosters' buttons don't react. If the player has none left, a tap leads to the store; a booster
// that is bought there is armed as soon as play goes on.
class InLevelBoosterButton final : public Norvex::AbstractBindableComponent {
public:
    const std::string &BoosterName() const { return boosterName; }
    Sprite *ActiveBoosterSprite() const { return activeBoosterSprite.Get(); }
    Button *BoosterButton() const { return boosterButton.Get(); }
    bool IsArmed() const { return isEnabled; }

    void OnClicked();

    void Toggle();
    // Arms the booster or puts it away. With false, only the buttons change, for instance when the screen is turned.
    void ToggleBoosterButtonOn(bool dispatchSelectedEvent);
    void ToggleBoosterButtonOff(bool dispatchCanceledEvent);
    // Returns whether the booster was armed.
    bool PutAway();
    void SetGreyedOutState(bool greyedOut);
    void SetOtherButtonsGrayOutState(bool greyedOut);
    // Draws the eye to a booster that would help now.
    void Suggest(bool suggest);
    void Refresh();

    // Hides the button in a level that doesn't offer the booster.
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

    // The booster's name in the player's wallet and in events.
    std::string boosterName;
    Ref<Sprite> activeBoosterSprite;
    Ref<Image> boosterImage;
    Ref<Label> itemCountText;
    Ref<SceneObject> itemCountImage;
    // A second label for the number of boosters, meant for the armed button. May be null.
    Ref<Label> selectedItemCountText;
    Ref<SceneObject> selectedItemCountImage;
    // Shown while the booster is unlimited.
    Ref<SceneObject> unlimitedImage;
    // Replaces the number when the player has none left.
    Ref<SceneObject> plusImage;
    // Replaces the plus during a sale.
    Ref<Image> saleTagImage;
    // Seen while the booster is armed.
    Ref<SceneObject> toggeledParticleEffect;
    Ref<Button> boosterButton;
    // Gets "Affirmative" when the booster is suggested, and "Negative" afterwards.
    Ref<Animator> suggestAnimator;
    // Called by a tap that arms the booster or puts it away.
    EventList onToggled;
    // The mask of the blockades that disarm the booster.
    int32_t blockadeMask = 4;

    // Whether the booster is armed.
    bool isEnabled = false;
    // Whether another booster is armed, or the board is being shuffled.
    bool isGrayedOut = false;
    bool inputBlocked = false;
    bool shouldSuggest = false;
    bool isBound = false;
    // Whether a booster was bought, and is to be armed.
    bool pendingToggle = false;
    Routine arming;
    BoosterSaleTag saleTag;
};

// The booster buttons for one orientation of the screen.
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
