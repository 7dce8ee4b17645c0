#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/CanvasFactories.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Opens a popup of a demo, and takes it away again if it is a toast.
class DemoPopupOpener final : public Component {
public:
    void Open() {
        const auto config = std::make_shared<Norvex::PopupConfig>();
        config->type = popup->Type();
        // Demos that open their popup at the start show nothing behind it that could be dimmed.
        config->useOverlay = !popup->Toast() && !opensAtStart;
        config->usePooling = false;
        if (Norvex::Services::Popup()->DisplayImmediate(config) && popup->Toast())
            StartRoutine(CloseSoon());
    }

    static void Describe(TypeDescription<DemoPopupOpener> type) {
        using Self = DemoPopupOpener;
        type.Base<Component>().Fields<&Self::popup, &Self::opensAtStart>().Methods<&Self::Open>();
    }

private:
    void OnStart() override {
        if (opensAtStart)
            Norvex::RootProjectContext::OnAppInitialized().Add(Delegate(this, &DemoPopupOpener::Open));
    }

    Routine CloseSoon() {
        co_await WaitForSeconds(2.5f);
        if (Norvex::AbstractPopup *toast = Norvex::Services::Popup()->GetPopupOfType(popup->Type()))
            toast->Close();
    }

    Ref<Norvex::PopupDefinition> popup;
    bool opensAtStart = false;
};
DESCRIBED_TYPE(DemoPopupOpener, "Tarrowby.DemoPopupOpener")

}
