/*
 * Lays out parts of the level HUD: content that scales with its rectangle, the container for the
 * board, and a centred row of goals. LimitedContent recalculates when its rectangle changes or it
 * is enabled, while GoalsRow and InLevelDecorator do their work in Bind. InLevelBoardContainer
 * publishes itself in a registry on creation, where it can be found by orientation and key.
 */
#include "Game/Hud/HudLayout.h"

#include "Game/UI/Binding/Decorators.h"
#include "Game/UI/Layout/SafeAreaComponents.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void LimitedContent::OnRectSizeChanged() {
    const Vector2 size = GetRectTransform()->Size();
    // An empty rectangle would give a scale of 0, by which the size is then divided.
    if (!content || size.x <= 0 || size.y <= 0)
        return;
    // A rectangle of 300 by 400 with a minSize of 400 by 400 gives a scale of 0.75. The content is
    // then set to 400 by about 533, unless maxSize is less, and fills the rectangle once it is
    // scaled.
    const float scale = std::min({1.0f, size.x / minSize.x, size.y / minSize.y});
    content->SetLocalScale(Vector3::One * scale);
    content->SetSize({std::min(size.x / scale, maxSize.x), std::min(size.y / scale, maxSize.y)});
}

void InLevelBoardContainer::OnCreated() {
    Norvex::UIComponentRegistry &registry = Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry();
    registry.Unregister(screenOrientation, UIComponentRegistryKey::BoardContainer);
    registry.Register(*this, screenOrientation, UIComponentRegistryKey::BoardContainer);
}

Rect InLevelBoardContainer::SafeAreaRect() const {
    return safeAreaReference ? RequireRect(*safeAreaReference->Host()).Rect() : Rect();
}

void InLevelDecorator::Bind() {
    if (decorator)
        decorator->CheckDecorators();
}

void GoalsRow::Bind() {
    std::vector<MatchGame::GoalView *> shown = goals->GoalViews();
    // Inactive goals are taken out first, so that the others close up. This changes a copy, not
    // the list of the view set.
    std::erase_if(shown, [](const MatchGame::GoalView *goal) { return !goal->IsActive(); });
    const float count = static_cast<float>(shown.size());
    // With the default values, three goals get min(1.8, 4.8 / 3) = 1.6 and stand at -1.6, 0 and
    // 1.6, while two get 1.8 and stand at -0.9 and 0.9. The maximum with 1 avoids a division by
    // zero when no goal is active.
    const float distance = std::min(maxDistance, width / std::max(1.0f, count));
    for (size_t i = 0; i < shown.size(); ++i) {
        Transform *place = shown[i]->GetTransform();
        place->SetLocalPosition({(static_cast<float>(i) - (count - 1) / 2) * distance, 0, 0});
    }
}

void LimitedContent::Describe(TypeDescription<LimitedContent> type) {
    type.Base<RectComponent>().Fields<&LimitedContent::content, &LimitedContent::minSize, &LimitedContent::maxSize>();
}
void GoalsRow::Describe(TypeDescription<GoalsRow> type) {
    type.Base<AbstractBindableComponent>().Fields<&GoalsRow::goals, &GoalsRow::width, &GoalsRow::maxDistance>();
}
DESCRIBED_TYPE(LimitedContent, "Tarrowby.LimitedContent")
DESCRIBED_TYPE(GoalsRow, "Tarrowby.GoalsRow")
void InLevelBoardContainer::Describe(TypeDescription<InLevelBoardContainer> type) {
    type.Base<Component>()
        .Fields<&InLevelBoardContainer::containerReferenceWidth, &InLevelBoardContainer::containerReferenceHeight,
                &InLevelBoardContainer::screenOrientation, &InLevelBoardContainer::safeAreaReference>();
}
DESCRIBED_TYPE(InLevelBoardContainer, "Tarrowby.UI.Components.InLevelBoardContainer")
void InLevelDecorator::Describe(TypeDescription<InLevelDecorator> type) {
    type.Base<AbstractBindableComponent>().Fields<&InLevelDecorator::decorator>();
}
DESCRIBED_TYPE(InLevelDecorator, "Tarrowby.UI.Components.InLevelDecorator")

}
