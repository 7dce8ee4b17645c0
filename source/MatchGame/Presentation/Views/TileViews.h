#pragma once

#include "MatchGame/Board/Cells.h"
#include "MatchGame/Board/Directions.h"
#include "MatchGame/Presentation/Views/BoardView.h"

#include "Foundation/Asset.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Physics/BoxCollider.h"

#include <functional>

// The ground that the blocks stand on, and the rim around it.
namespace MatchGame {

class BoardController;
class BoardModel;

// One tile. The pieces of the rim hang below its visible part.
class TileView final : public Component {
public:
    Vector2Int gridKey;

    Transform *View() const { return view ? view.Get() : GetTransform(); }
    Vector2 Size() const {
        const auto *renderer = GetComponentInChildren<Renderer>();
        return renderer ? renderer->Bounds().Size().XY() : Vector2::One;
    }
    void SetMaskInteraction(SpriteMaskInteraction interaction);
    // Beside what plays already.
    void PlayClip(AnimationClip &clip);

    static void Describe(TypeDescription<TileView> type);

protected:
    // Fingers find it by its collider.
    void OnCreated() override { GetOrAddComponent<BoxCollider>(); }

private:
    Ref<Transform> view;
    Ref<ClipPlayer> animation;
};

// A piece of the rim, with effects of which one can be switched on.
class BorderView final : public Norvex::View {
public:
    // An index outside the list changes nothing. The effect is not switched on by this.
    void SetActiveBorderEffect(int32_t index);
    void ToggleActiveBorderEffect(bool on);

    static void Describe(TypeDescription<BorderView> type);

private:
    std::vector<Ref<Norvex::View>> borderEffects;
    Ref<Norvex::View> activeBorderEffect;
};

// Chooses the pieces of the rim for each tile by what lies around it.
class TileBorderBuilder final : public DataAsset {
public:
    // A piece's number is made of these: its side, and what its ends look like. The template for it has the number as
    // its name. Straight ends count as the side itself.
    enum Mark : uint16_t {
        TOP = 1,
        BOTTOM = 2,
        LEFT = 4,
        RIGHT = 8,
        TOP_BEVEL = 16,
        BOTTOM_BEVEL = 32,
        LEFT_BEVEL = 64,
        RIGHT_BEVEL = 128,
        LEFT_CORNER = 256,
        RIGHT_CORNER = 512,
        TOP_CORNER = 1024,
        BOTTOM_CORNER = 2048
    };
    using IsEmpty = std::function<bool(const Vector2Int &gridKey)>;

    // For the sides behind which nothing is: top, bottom, left, right. An empty cell has none.
    static std::vector<uint16_t> FindPieces(const Vector2Int &gridKey, const IsEmpty &isEmpty);
    // Adds the pieces for which there are templates.
    void BuildBorder(const Vector2Int &gridKey, Transform *parent, const IsEmpty &isEmpty,
                     std::vector<Ref<BorderView>> &borders) const;

    static void Describe(TypeDescription<TileBorderBuilder> type);

private:
    std::vector<Ref<BorderView>> tileBorders;
};

// The tiles of one board: board.Part<TileSetController>().
class TileSetController final : public Target {
public:
    explicit TileSetController(BoardController &board) : board(board) {}

    // Makes all tiles and the rim anew.
    void Sync();
    void Clear();
    // None where the board has a hole.
    TileView *GetTileView(const Vector2Int &gridKey) const;
    bool Owns(const TileView &tile) const;
    void Play(const Vector2Int &gridKey, AnimationClip &clip);

    // The marker on the selected tile; none hides it.
    void SetTileSelectorPosition(const std::optional<Vector2Int> &gridKey);

    const std::vector<Ref<BorderView>> &Borders() const { return borders; }
    void SetBorderEffect(int32_t index);
    void ToggleBorderEffects(bool on);

private:
    void MarkGravity(TileView &tile, Directions::Key gravity) const;

    BoardController &board;
    Grid<Ref<TileView>> tiles;
    std::vector<Ref<BorderView>> borders;
    Ref<Norvex::View> tileSelectorView;
};

}
