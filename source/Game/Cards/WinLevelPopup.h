#pragma once

#include "Game/UI/BasePopup.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class IOfferContainerComponent;

// Shown when a level was won; components in the template show the result. The button for yes leads over the map to the
// next level. Whoever closes the popup instead stays on the map.
class WinLevelPopup final : public BasePopup<> {
public:
    // Plays an advert if there is one, then leads on to the next level.
    void Affirmative() override;
    void Share() { Affirmative(); }
    void Close() override;

    static void Describe(TypeDescription<WinLevelPopup> type);

protected:
    bool Setup() override;

private:
    static void ShowInterstitial(const Delegate<void(bool wasWatched)> &callback);
    void GoOn(bool wasWatched);

    // Both may be null.
    Ref<IOfferContainerComponent> offerContainerComponent;
    Ref<SceneObject> purchaseDisclaimer;

    bool isWaitingForAdvert = false;
    bool isAffirmed = false;
};

// The friends who have played the level, or an invitation to find them.
class WinLevelPopupBottomPanel final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override { handlers.Remove(); }

    static void Describe(TypeDescription<WinLevelPopupBottomPanel> type);

private:
    void OnSignedIn();

    Norvex::BusHandlers handlers;
    // Says that no friend has played the level.
    Ref<SceneObject> friendsText;
    Ref<SceneObject> friendsPanel;
    Ref<SceneObject> connectPanel;
};

}
