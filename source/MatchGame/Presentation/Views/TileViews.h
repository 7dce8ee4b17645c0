#pragma once

#include "MatchGame/Board/Cells.h"
#include "MatchGame/Board/Directions.h"
#include "MatchGame/Presentation/Views/BoardView.h"

#include "Foundation/Asset.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Physics/BoxCollider.h"

#include <functional>

// The tiles behind the blocks, and the border around them.
namespace MatchGame {

class BoardController;
class BoardModel;

// One tile. The pieces of the border are children of its View().
class TileView final : public Component {
public:
    Vector2Int gridKey;

    Transform *View() const { return view ? view.Get() : GetTransform(); }
    Vector2 Size() const {
        const auto *renderer = GetComponentInChildren<Renderer>();
        return renderer ? renderer->Bounds().Size().XY() : Vector2::One;
    }
    void SetMaskInteraction(SpriteMaskInteraction interaction);
    // Blends with the clips that are already playing.
    void PlayClip(AnimationClip &clip);

    static void Describe(TypeDescription<TileView> type);

protected:
    // Gestures find the tile by its collider.
    void OnCreated() override { GetOrAddComponent<BoxCollider>(); }

private:
    Ref<Transform> view;
    Ref<ClipPlayer> animation;
};

// A piece of the border. One of its effects can be switched on.
class BorderView final : public Norvex::View {
public:
    // Selects an effect without switching it on. Does nothing if the index is outside the list.
    void SetActiveBorderEffect(int32_t index);
    void ToggleActiveBorderEffect(bool on);

    static void Describe(TypeDescription<BorderView> type);

private:
    std::vector<Ref<Norvex::View>> borderEffects;
    Ref<Norvex::View> activeBorderEffect;
};

// Chooses the border pieces of a tile from the cells around it.
class TileBorderBuilder final : public DataAsset {
public:
    // The name of a border piece's template is a sum of these numbers: one for its side, and one for the shape of each
    // end. A straight end adds nothing.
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

    // Returns a border piece for each side with an empty cell behind it, in the order top, bottom, left, right. An
    // empty cell has no border itself.
    static std::vector<uint16_t> FindPieces(const Vector2Int &gridKey, const IsEmpty &isEmpty);
    // Creates the tile's border pieces. A piece without a template is left out.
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

    // Creates all tiles and the border again.
    void Sync();
    void Clear();
    // Null if the cell is empty.
    TileView *GetTileView(const Vector2Int &gridKey) const;
    bool Owns(const TileView &tile) const;
    void Play(const Vector2Int &gridKey, AnimationClip &clip);

    // Marks the selected tile; nullopt hides the marker.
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
