#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/PointerEvent.h"

namespace Hostside {
class Image;
class Label;
}

namespace Tarrowby {

// The tile of a live event on the welcome screen. A tap opens the event's own popups.
class WelcomeEventItem : public Norvex::AbstractBindableComponent, public IPointerClickHandler {
public:
    // At each use.
    virtual void Setup(Norvex::IComponentHolder &model);
    void Bind() override { BindBackgroundSprite(); }
    void Unbind() override {}

    void OnPointerClick(PointerEvent &event) override;
    // How the event works; where it doesn't say, the same as a tap.
    virtual void OnInfoClick();

    static void Describe(TypeDescription<WelcomeEventItem> type);

protected:
    virtual void BindBackgroundSprite();

    // None once it has ended.
    Ref<Norvex::IEventModel> eventModel;
    Ref<Label> eventTitle;
    Ref<Image> backgroundImage;
};

}
