/*
 * Switches objects on or off, either by asking a list of predicates when RefreshState() is called,
 * or by watching touches in each update.
 */
#include "Game/UI/Binding/ConditionalVisibilityController.h"

#include "Foundation/Describe.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

void ConditionalVisibilityController::Register(const Predicate &predicate) {
    // Registering a predicate again moves it to the end instead of listing it twice.
    Remove(predicate);
    predicates.push_back(predicate);
}

bool ConditionalVisibilityController::ShouldShow() const {
    // An empty list gives false, so RefreshState() hides an object without predicates.
    return std::ranges::any_of(predicates, [](const Predicate &wants) { return wants(); });
}

void DisableOnClickAnywhere::OnUpdate() {
    const std::span<const Touch> touches = Hostside::Input::Touches();
    if (!touches.empty() && touches.front().phase == TouchPhase::Began)
        Host()->SetActive(false);
}

void ConditionalVisibilityController::Describe(TypeDescription<ConditionalVisibilityController> type) {
    type.Base<Component>();
}
void DisableOnClickAnywhere::Describe(TypeDescription<DisableOnClickAnywhere> type) { type.Base<Component>(); }
DESCRIBED_TYPE(ConditionalVisibilityController, "Tarrowby.ConditionalVisibilityController")
DESCRIBED_TYPE(DisableOnClickAnywhere, "Tarrowby.DisableOnClickAnywhere")

}
