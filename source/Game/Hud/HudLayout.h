#pragma once

#include "Engine/UI/Binding/BindableComponents.h"
#include "Hostside/Canvas/RectTransform.h"

namespace MatchGame {
class BlockGoalViewSet;
}

namespace Tarrowby {

// Fits something into the middle of its rectangle. Where that is too small the content is scaled down; what is more
// than it needs stays free.
class LimitedContent final : public RectComponent {
public:
    static void Describe(TypeDescription<LimitedContent> type);

protected:
    void OnStart() override { OnRectSizeChanged(); }
    void OnRectSizeChanged() override;

private:
    Ref<RectTransform> content;
    Vector2 minSize;
    Vector2 maxSize;
};

// Spreads the goals of the level over their card.
class GoalsRow final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<GoalsRow> type);

private:
    Ref<MatchGame::BlockGoalViewSet> goals;
    // In units of the row.
    float width = 4.8f;
    float maxDistance = 1.8f;
};

}
