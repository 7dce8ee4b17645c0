#pragma once

#include "Game/Airships/IAirshipService.h"

#include "Hostside/Scene/Component.h"

namespace Hostside {
class Label;
class RectTransform;
}

namespace Tarrowby {

class ButtonStateController;

// One airship of the profile page, with its model and a button. It is the player's, for sale, or locked.
class SelectableAirshipContainer final : public Component {
public:
    using ClickHandler = Delegate<void(const WendalAirshipDefinition *)>;

    void SetupForAirship(const Ref<WendalAirshipDefinition> &definition, const ClickHandler &handler);
    void RefreshView();
    void CleanupAirship();
    // Called by the button. Does nothing before the model has come.
    void OnAirshipClicked();

    static void Describe(TypeDescription<SelectableAirshipContainer> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void SetupView();
    void SetupForSale();
    void SetupLocked();
    void SetupOwned();
    void ShowState(bool isCurrent, bool isNew, bool isLocked, bool canBeSelected);
    void OnAirshipInstantiated(const std::string &key, SceneObject &view);
    void FollowVault(bool follows);
    void AirshipVaultEnded();
    // Updates the time that the sale has left.
    void OnSecond();

    Ref<Label> titleText;
    // Both may be null.
    Ref<Label> flavorText;
    Ref<Label> vaultTimerText;
    Ref<SceneObject> newAirshipIndicator;
    Ref<Label> airshipCostText;
    Ref<ButtonStateController> selectButton;
    Ref<SceneObject> selectedAirshipIndicatorObject;
    Ref<SceneObject> lockedStateScrim;
    Ref<RectTransform> airshipContainer;

    ClickHandler airshipClickHandler;
    Ref<WendalAirshipDefinition> airshipDefinition;
    Ref<SceneObject> airshipObject;
    bool isAirshipSelectable = false;
};

}
