/*
 * Fills a banner from the layout that its component carries, and registers the template components
 * for tiles and banners with the type system.
 */
#include "Game/Welcome/WelcomeTemplateComponents.h"

#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The model is handed over before Setup, which fills the banner. An item that isn't a
// WelcomeFeaturedEvent ignores it. The layout is dereferenced unchecked, so it must be assigned in
// the component's data.
void WelcomeFeaturedComponent::Setup(WelcomeFeaturedItem &item, IComponentHolder *model) {
    if (const auto event = dynamic_cast<WelcomeFeaturedEvent *>(&item); event && model)
        event->SetEventModel(model);
    item.Setup(*layout);
}

void WelcomeTemplateComponent::Describe(TypeDescription<WelcomeTemplateComponent> type) {
    type.Base<FeaturedUITemplateComponent>();
}
void WelcomeEventComponent::Describe(TypeDescription<WelcomeEventComponent> type) {
    type.Base<WelcomeTemplateComponent>();
}
void WelcomeFeaturedComponent::Describe(TypeDescription<WelcomeFeaturedComponent> type) {
    type.Base<WelcomeTemplateComponent>().Fields<&WelcomeFeaturedComponent::layout>();
}
// The two validator classes are instances of one template, which brings its own Describe in the
// header.
DESCRIBED_TYPE(WelcomeTemplateComponent, "Tarrowby.WelcomeTemplateComponent")
DESCRIBED_TYPE(WelcomeEventComponent, "Tarrowby.WelcomeEventComponent")
DESCRIBED_TYPE(WelcomeFeaturedComponent, "Tarrowby.WelcomeFeaturedComponent")
DESCRIBED_TYPE(ValidatorWelcomeEventComponent, "Tarrowby.ValidatorWelcomeEventComponent")
DESCRIBED_TYPE(ValidatorWelcomeFeaturedComponent, "Tarrowby.ValidatorWelcomeFeaturedComponent")

}
