#pragma once

#include "Game/EventKit/IEventTraits.h"
#include "Game/UI/Templates/UITemplateComponent.h"

#include "Engine/Utilities/Validators.h"

// Components by which an event or achievement brings its own tile and banner for the welcome screen.
namespace Tarrowby {

class WelcomeFeaturedItem;
struct WelcomeFeaturedItemLayout;

// The base class of the components for tiles and banners on the welcome screen.
class WelcomeTemplateComponent : public FeaturedUITemplateComponent {
public:
    int32_t FeaturedType() const override { return int32_t(FeaturedEventType::WelcomeScreen); }

    static void Describe(TypeDescription<WelcomeTemplateComponent> type);
};

class WelcomeEventComponent : public WelcomeTemplateComponent {
public:
    static void Describe(TypeDescription<WelcomeEventComponent> type);
};

class WelcomeFeaturedComponent : public WelcomeTemplateComponent {
public:
    // Sets the banner up with this component's layout. The model may be null.
    void Setup(WelcomeFeaturedItem &item, Norvex::IComponentHolder *model);

    static void Describe(TypeDescription<WelcomeFeaturedComponent> type);

private:
    Ref<WelcomeFeaturedItemLayout> layout;
};

// A component for a tile or a banner that also has a validator for the event.
template <std::derived_from<WelcomeTemplateComponent> Base>
class ValidatedWelcomeComponent : public Base {
public:
    using Base::ShouldShow;
    bool ShouldShow(Norvex::IEventModel &model) const override {
        return Base::ShouldShow(model) && validator && validator->IsDataValid(&model);
    }

    static void Describe(TypeDescription<ValidatedWelcomeComponent> type) {
        type.template Base<Base>().template Field<&ValidatedWelcomeComponent::validator>("validator");
    }

private:
    Ref<Norvex::DataAssetValidator<Norvex::IEventModel *>> validator;
};
using ValidatorWelcomeEventComponent = ValidatedWelcomeComponent<WelcomeEventComponent>;
using ValidatorWelcomeFeaturedComponent = ValidatedWelcomeComponent<WelcomeFeaturedComponent>;

}
