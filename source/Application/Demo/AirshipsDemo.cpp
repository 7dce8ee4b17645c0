/*
 * Runs the airship views against a sample vault that stands for the game's sale. The vault is
 * bound as a service before the views are first refreshed. BeginSale() and EndSale() then switch
 * its state, the one refreshing the views and the other raising the vault's event.
 */
#include "Game/Airships/AirshipSocialPanelCanvasView.h"
#include "Game/Airships/AirshipsViewerComponent.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultHelper.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;

// Shows both places where the player looks at his airships, while one is for sale and afterwards.
class AirshipsDemo final : public Component {
public:
    void BeginSale() {
        // The vault offers nothing that the player owns, so an airship bought earlier has to go
        // first.
        ServiceRef<IAirshipService>()->RemoveAirshipFromUser(vault->key);
        vault->isOpen = true;
        Refresh();
    }
    void EndSale() {
        // Closed before the event is raised, so that whoever hears it and asks the vault finds the
        // sale over.
        vault->isOpen = false;
        vault->End();
    }
    void Refresh() {
        viewer->Bind();
        viewer->RefreshViews();
        page->HideView();
        page->ShowView();
    }

    static void Describe(TypeDescription<AirshipsDemo> type) {
        type.Base<Component>()
            .Fields<&AirshipsDemo::viewer, &AirshipsDemo::page>()
            .Methods<&AirshipsDemo::BeginSale, &AirshipsDemo::EndSale>();
    }

private:
    // Gives the airship away.
    struct SampleVault final : IAirshipVaultHelper {
        bool DoesUserOwnVaultAirship() const override { return ServiceRef<IAirshipService>()->DoesUserOwnAirship(key); }
        bool IsAirshipAvailable() const override { return isOpen && !DoesUserOwnVaultAirship(); }
        std::string AirshipKey() const override { return key; }
        int32_t GetFinalCostInCoins() const override { return 400; }
        void Purchase(const Delegate<void(bool)> &onComplete) override {
            ServiceRef<IAirshipService>()->AddAirshipToUser(key);
            onComplete(true);
            // `isOpen` stays true here, but IsAirshipAvailable() turns false anyway once the
            // player owns the airship.
            End();
        }
        int64_t TimeLeft() const override { return isOpen ? 3600 : 0; }
        bool IsOnLowTime() const override { return false; }
        int32_t MaxPopupShown() const override { return -1; }
        int32_t NumShown() const override { return 0; }
        void End() { RaiseAirshipVaultEnded(); }

        const std::string key = "airship_croissant";
        bool isOpen = true;
    };

    // Has to come before OnStart(), whose refresh may ask for the vault.
    void OnCreated() override { Norvex::Services::Container().BindInstance<IAirshipVaultHelper>(vault); }
    void OnStart() override { Refresh(); }

    const std::shared_ptr<SampleVault> vault = std::make_shared<SampleVault>();
    Ref<AirshipsViewerComponent> viewer;
    Ref<AirshipSocialPanelCanvasView> page;
};

}

DESCRIBED_TYPE(AirshipsDemo, "Tarrowby.AirshipsDemo")

}
