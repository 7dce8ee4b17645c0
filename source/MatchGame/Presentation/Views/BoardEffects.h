#pragma once

#include "MatchGame/Presentation/Views/BlockView.h"

// Small components for effects on the board: its darkening, portals, and pieces that fly to goals.
namespace MatchGame {

// Darkens the board for some time.
class BoardOverlay final : public Component {
public:
    // Darkens the board for this many seconds, or longer if an earlier call asked for that.
    void Display(float seconds);
    static void Describe(TypeDescription<BoardOverlay> type);

private:
    void OnUpdate() override;

    Ref<SpriteRenderer> spriteRenderer;
    float maxAlpha = 0.5f;
    // The change of the alpha value per second.
    float speed = 2;
    float timeLeft = 0;
    float alpha = 0;
};

// Opens a portal's view when a block passes through it, and closes it some time after the last one.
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
    // 0 if the portal is closed.
    float currentOpenTime = 0;
};

// For the template of a piece that flies to a goal: lets it start at a fixed point of the screen, not at its cell.
class DooberParams final : public Component {
public:
    bool useViewportStartPosition = false;
    // The start position relative to the world's origin, in viewport units.
    Vector3 viewportOffset;

    // The start position in the world; nullopt if the piece starts at its cell.
    static std::optional<Vector3> FixedStartOf(const Component *prototype);
    static void Describe(TypeDescription<DooberParams> type);
};

}
