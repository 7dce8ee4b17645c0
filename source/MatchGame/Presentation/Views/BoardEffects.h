#pragma once

#include "MatchGame/Presentation/Views/BlockView.h"

// Small components of templates that stand beside the blocks.
namespace MatchGame {

// Darkens the board for a while.
class BoardOverlay final : public Component {
public:
    // For so many seconds, or as long as it stays dark anyway.
    void Display(float seconds);
    static void Describe(TypeDescription<BoardOverlay> type);

private:
    void OnUpdate() override;

    Ref<SpriteRenderer> spriteRenderer;
    float maxAlpha = 0.5f;
    // Change of the alpha in a second.
    float speed = 2;
    float timeLeft = 0;
    float alpha = 0;
};

// Opens a portal's view when a block passes, and closes it when none has passed for a while.
class PortalEffectComponent final : public Component {
public:
    void PlayOpenAnimation();
    static void Describe(TypeDescription<PortalEffectComponent> type);

private:
    void OnUpdate() override;

    Ref<BlockView> blockView;
    Ref<Norvex::AnimatorViewParameter> animOpenKey;
    Ref<Norvex::AnimatorViewParameter> animCloseKey;
    float openTime = 0.5f;
    // 0 when it is closed.
    float currentOpenTime = 0;
};

// On the template of a piece that flies to a goal: starts it at a place of the screen, not at its cell.
class DooberParams final : public Component {
public:
    bool useViewportStartPosition = false;
    // From the world's origin, in parts of the screen.
    Vector3 viewportOffset;

    // In the world; none for a piece that starts at its cell.
    static std::optional<Vector3> FixedStartOf(const Component *prototype);
    static void Describe(TypeDescription<DooberParams> type);
};

}
