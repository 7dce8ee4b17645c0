/*
 * Shows one object out of a list, chosen by the first condition that is valid. The choice is kept
 * in activeComponent between calls, so Unbind hides exactly what Bind has shown without testing
 * the conditions again.
 */
#include "Engine/UI/Binding/BindableContainers.h"

#include "Foundation/Describe.h"

namespace Norvex {

void ConditionalComponentController::Bind() {
    // Entries are tested in list order: if the second and third are both valid, the second wins.
    // An entry without a condition is passed over.
    const auto chosen = std::ranges::find_if(
        components, [](const ComponentCondition &entry) { return entry.condition && entry.condition->IsValid(); });
    if (chosen == components.end())
        return;
    // Hides the component that an earlier Bind has shown, if another one is chosen now.
    if (activeComponent != chosen->component)
        Unbind();
    activeComponent = chosen->component;
    if (activeComponent)
        activeComponent->SetActive(true);
}

void ConditionalComponentController::Unbind() {
    // Clears activeComponent while reading it, so a second Unbind finds null and does nothing.
    if (const Ref<SceneObject> shown = std::exchange(activeComponent, nullptr))
        shown->SetActive(false);
}

void BindableComponentContainer::Describe(TypeDescription<BindableComponentContainer> type) {
    type.Base<AbstractBindableComponentDriver>();
}
void ConditionalComponentController::ComponentCondition::Describe(TypeDescription<ComponentCondition> type) {
    type.Fields<&ComponentCondition::condition, &ComponentCondition::component>();
}
void ConditionalComponentController::Describe(TypeDescription<ConditionalComponentController> type) {
    type.Base<AbstractBindableComponent>().Fields<&ConditionalComponentController::components>();
}
DESCRIBED_TYPE(BindableComponentContainer, "Norvex.BindableComponentContainer")
DESCRIBED_TYPE(ConditionalComponentController, "Norvex.ConditionalComponentController")

}
