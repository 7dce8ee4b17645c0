/*
 * Makes a part of a popup transparent while another popup is displayed over it, driven by the
 * events for displayed and closed popups. The handlers live from OnEnabled to OnDisabled.
 */
#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

using namespace Norvex;

// Hides a part of a popup while another popup lies over it. A cross, for example, would look out beside that popup's
// own cross.
class HiddenBehindPopups final : public RectComponent {
public:
    static void Describe(TypeDescription<HiddenBehindPopups> type) { type.Base<RectComponent>(); }

protected:
    void OnEnabled() override {
        if (!Services::Event())
            return;
        handlers.Add<PopupDisplayedEvent>(this, &HiddenBehindPopups::OnDisplayed);
        handlers.Add<PopupClosedEvent>(this, &HiddenBehindPopups::OnClosed);
    }
    void OnDisabled() override { handlers.Remove(); }

private:
    const AbstractPopup *OwnPopup() const { return GetTransform()->GetComponentInParent<AbstractPopup>(); }
    // Changes only the alpha. Deactivating the object would also disable this component and remove
    // the handlers that bring the part back.
    void Show(bool is) const { Require(GetComponent<CanvasGroup>(), "CanvasGroup").SetAlpha(is ? 1 : 0); }

    void OnDisplayed(const PopupDisplayedEvent &event) {
        const AbstractPopup *own = OwnPopup();
        // A popup that is already hiding keeps its part as it is.
        if (own && !own->Hiding())
            Show(event.Popup == own);
    }
    void OnClosed() {
        // With A under B under C, closing C leaves A's part hidden, since B is current; closing B
        // shows it.
        if (const AbstractPopup *own = OwnPopup(); own && Services::Popup()->CurrentPopup() == own)
            Show(true);
    }

    BusHandlers handlers;
};
DESCRIBED_TYPE(HiddenBehindPopups, "Tarrowby.HiddenBehindPopups")

}
