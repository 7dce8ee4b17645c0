#pragma once

#include "Hostside/Drawing/Batch.h"
#include "Hostside/Drawing/SortingLayers.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/Component.h"

#include <vector>

namespace Hostside {

// A shape that limits where renderers with a mask interaction are visible: those in the mask's sorting group, or all if
// it is in none. The mask itself is not seen.
class SpriteMask final : public Component {
public:
    struct Position {
        int layer = 0;
        int order = 0;

        auto operator<=>(const Position &) const = default;
    };

    Hostside::Sprite *Sprite() const { return sprite.Get(); }
    void SetSprite(Hostside::Sprite *newSprite) { sprite = newSprite; }
    // Only pixels with at least this much alpha belong to the shape.
    float AlphaCutoff() const { return alphaCutoff; }
    void SetAlphaCutoff(float cutoff) { alphaCutoff = cutoff; }

    // Whether the mask applies only to renderers from the back to the front position, both included.
    bool HasRange() const { return hasRange; }
    void SetHasRange(bool has) { hasRange = has; }
    Position Back() const { return {backLayer.number, backOrder}; }
    Position Front() const { return {frontLayer.number, frontOrder}; }
    void SetRange(const Position &back, const Position &front);
    // Changes only the orders of the range, not its layers.
    void SetOrderRange(int back, int front);

    static void Describe(TypeDescription<SpriteMask> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Painter;

    void Draw(Batch &batch);

    Ref<Hostside::Sprite> sprite;
    float alphaCutoff = 0.5f;
    bool hasRange = false;
    SortingLayerNumber backLayer;
    int backOrder = 0;
    SortingLayerNumber frontLayer;
    int frontOrder = 0;

    std::vector<Vertex> corners;
};

}

using namespace Hostside;
