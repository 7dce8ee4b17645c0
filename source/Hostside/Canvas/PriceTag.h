#pragma once

#include "Hostside/Canvas/RectTransform.h"

#include <limits>
#include <optional>

namespace Hostside {

// Marks a button that has a price, so that nobody buys by mistake. Wherever the button stands, and however it has come
// under the player's finger, it is clicked only by a tap that can have been meant for it. At any other tap it nods.
class PriceTag final : public RectComponent {
public:
    // Whether a tap at this point of the screen can have been meant for the price: the player has had the time to read
    // it, and doesn't just go on with taps that he began before.
    bool IsMeantAt(const Vector2 &screen) const;
    // Grows and shrinks once, as the answer to a tap that doesn't count.
    void Nod();

    static void Describe(TypeDescription<PriceTag> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override { EndNod(); }
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    static constexpr float never = std::numeric_limits<float>::infinity();

    // Whether nothing covers the middle of the button, or of what the masks around it show, and it can be used.
    bool IsInSight() const;
    void EndNod();

    // Since when the button has been in sight, in seconds of real time since the start.
    float seenSince = never;
    float nextLook = 0;
    // Set while the button nods. So are its scales without the nod, and as the nod has last set it.
    std::optional<float> noddedAt;
    Vector3 scaleAtRest, scaleInNod;
};

}

using namespace Hostside;
