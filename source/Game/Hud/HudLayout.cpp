#include "Game/Hud/HudLayout.h"

#include "Foundation/Describe.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

namespace Tarrowby {

void LimitedContent::OnRectSizeChanged() {
    const Vector2 size = GetRectTransform()->Size();
    if (!content || size.x <= 0 || size.y <= 0)
        return;
    const float scale = std::min({1.0f, size.x / minSize.x, size.y / minSize.y});
    content->SetLocalScale(Vector3::One * scale);
    content->SetSize({std::min(size.x / scale, maxSize.x), std::min(size.y / scale, maxSize.y)});
}

void GoalsRow::Bind() {
    std::vector<MatchGame::GoalView *> shown = goals->GoalViews();
    std::erase_if(shown, [](const MatchGame::GoalView *goal) { return !goal->IsActive(); });
    const float count = static_cast<float>(shown.size());
    const float distance = std::min(maxDistance, width / std::max(1.0f, count));
    for (size_t i = 0; i < shown.size(); ++i) {
        Transform *place = shown[i]->GetTransform();
        place->SetLocalPosition({(static_cast<float>(i) - (count - 1) / 2) * distance, 0, 0});
    }
}

void LimitedContent::Describe(TypeDescription<LimitedContent> type) {
    type.Base<RectComponent>()
        .Field<&LimitedContent::content>("content")
        .Field<&LimitedContent::minSize>("minSize")
        .Field<&LimitedContent::maxSize>("maxSize");
}
void GoalsRow::Describe(TypeDescription<GoalsRow> type) {
    type.Base<AbstractBindableComponent>()
        .Field<&GoalsRow::goals>("goals")
        .Field<&GoalsRow::width>("width")
        .Field<&GoalsRow::maxDistance>("maxDistance");
}
DESCRIBED_TYPE(LimitedContent, "Tarrowby.LimitedContent")
DESCRIBED_TYPE(GoalsRow, "Tarrowby.GoalsRow")

}
