#pragma once

#include "Engine/UI/Binding/BindableComponents.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Window/Screen.h"

namespace MatchGame {
class BlockGoalViewSet;
}

namespace Tarrowby {

class Decorator;
class SafeAreaAnchorBinder;

// Fits its content into the middle of its rectangle. If the rectangle is too small, the content is scaled down; if it
// is too large, the rest stays free.
class LimitedContent final : public RectComponent {
public:
    static void Describe(TypeDescription<LimitedContent> type);

protected:
    // Fits the content again, as the window may have been turned while this component was disabled.
    void OnEnabled() override { OnRectSizeChanged(); }
    void OnRectSizeChanged() override;

private:
    Ref<RectTransform> content;
    Vector2 minSize;
    Vector2 maxSize;
};

// The room that the HUD leaves for the board in one orientation of the screen. Registers itself under the key
// BoardContainer, in place of an older one.
class InLevelBoardContainer final : public Component {
public:
    float ContainerReferenceWidth() const { return containerReferenceWidth; }
    float ContainerReferenceHeight() const { return containerReferenceHeight; }
    // The rectangle of the safe area; all zero if safeAreaReference is null.
    Rect SafeAreaRect() const;

    static void Describe(TypeDescription<InLevelBoardContainer> type);

protected:
    void OnCreated() override;

private:
    float containerReferenceWidth = 0;
    float containerReferenceHeight = 0;
    ScreenOrientation screenOrientation = ScreenOrientation::Portrait;
    Ref<SafeAreaAnchorBinder> safeAreaReference;
};

// Refreshes the decorations whenever its screen is shown.
class InLevelDecorator final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<InLevelDecorator> type);

private:
    Ref<Decorator> decorator;
};

// Arranges the goals of the level on the card that shows them.
class GoalsRow final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<GoalsRow> type);

private:
    Ref<MatchGame::BlockGoalViewSet> goals;
    // The room for all goals together, and the largest distance between two of them, in local units.
    float width = 4.8f;
    float maxDistance = 1.8f;
};

}
