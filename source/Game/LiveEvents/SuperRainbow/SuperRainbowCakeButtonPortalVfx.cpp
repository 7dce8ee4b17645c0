/*
 * Keeps the portal's rendered picture bound while a button's effect is active, and checks each
 * second whether the event has run out. When it has, the model is told to track the expiry before
 * the layout is asked to update.
 */
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Binding/ModelBindableObject.h"
#include "Engine/UI/Pictures/RenderToSprite.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Shows the open portal on the buttons that lead into a level. Asks for a layout update when the event's time is over.
class SuperRainbowCakeButtonPortalVfx final : public Norvex::AbstractModelBindableObject<ISuperRainbowCakeQuestModel> {
public:
    void Activate() override {
        AbstractModelBindableObject::Activate();
        renderToSprite->Bind();
        // Without a model there is no time to watch, so the condition is false.
        Norvex::SecondTicker::Follow({this, &SuperRainbowCakeButtonPortalVfx::OnSecond}, bool(Model));
    }
    void Deactivate() override {
        AbstractModelBindableObject::Deactivate();
        renderToSprite->Unbind();
        Norvex::SecondTicker::Leave({this, &SuperRainbowCakeButtonPortalVfx::OnSecond});
    }

    static void Describe(TypeDescription<SuperRainbowCakeButtonPortalVfx> type) {
        type.Base<Norvex::AbstractModelBindableObject<>>().Fields<&SuperRainbowCakeButtonPortalVfx::renderToSprite>();
    }

private:
    // The picture is bound on creation as well as on each activation. Deactivate is the one place
    // that unbinds it.
    void OnCreated() override { renderToSprite->Bind(); }

    void OnSecond() {
        if (Model && Model->TimeLeft() >= 1)
            return;
        // Leaving first makes this the last tick, so the layout is asked for only once.
        Norvex::SecondTicker::Leave({this, &SuperRainbowCakeButtonPortalVfx::OnSecond});
        if (!Model)
            return;
        Model->TryTrackExpiration();
        RequestLayoutUpdate();
    }

    Ref<Norvex::RenderToSprite> renderToSprite;
};

DESCRIBED_TYPE(SuperRainbowCakeButtonPortalVfx, "Tarrowby.SuperRainbowCakeButtonPortalVfx")

}
