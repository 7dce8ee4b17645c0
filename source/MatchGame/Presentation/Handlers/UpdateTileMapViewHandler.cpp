/*
 * Draws a surface block as four quarter pictures, chosen by the neighbours on which the surface
 * goes on. Handle starts the loading of the picture sets with the first command and holds commands
 * back until every load has reported. HandleInternal then completes each command, after Apply has
 * drawn the update, kept it for later or dropped it. The maps by block key carry the order numbers
 * and waiting updates from one command to the next.
 */
#include "MatchGame/Commands/TileMapCommands.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/BlockViewKinds.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

#include <map>

namespace MatchGame {

// The pictures of a surface, eight for each quarter of a cell. A picture's index tells where the surface goes on: 1 for
// beside the quarter, 2 for above or below it, 4 for diagonally, or a sum of these. QuadrantRule::Draw mirrors some
// pictures in left and lower quarters.
class QuadrantSpritesDefinition final : public DataAsset {
public:
    using Sprites = std::vector<Ref<Hostside::Sprite>>;

    Sprites topLeftQuadrantSprites;
    Sprites topRightQuadrantSprites;
    Sprites bottomRightQuadrantSprites;
    Sprites bottomLeftQuadrantSprites;

    static void Describe(TypeDescription<QuadrantSpritesDefinition> type) {
        using Self = QuadrantSpritesDefinition;
        type.Base<DataAsset>()
            .Fields<&Self::topLeftQuadrantSprites, &Self::topRightQuadrantSprites, &Self::bottomRightQuadrantSprites,
                    &Self::bottomLeftQuadrantSprites>();
    }
};
DESCRIBED_TYPE(QuadrantSpritesDefinition, "MatchGame.QuadrantSpritesDefinition")

namespace {

// The first three values are bits that add up to a picture's index from 0 to 7. All is the number
// of pictures, not a mask of the bits; all bits together are CENTER_INDEX.
enum QuadrantSpriteIndex {
    Horizontal = 1,
    Vertical = 2,
    Diagonal = 4,
    All = 8,

    VERTICAL_EDGE_INDEX_ONE = Horizontal,
    VERTICAL_EDGE_INDEX_TWO = Horizontal | Diagonal,
    HORIZONTAL_EDGE_INDEX_ONE = Vertical,
    HORIZONTAL_EDGE_INDEX_TWO = Vertical | Diagonal,
    INSIDE_CORNER_INDEX = Horizontal | Vertical,
    CROSS_CORNER_INDEX = Diagonal,
    CENTER_INDEX = Horizontal | Vertical | Diagonal
};

// Ties a quarter of the cell to its picture list and to the three neighbours that touch it. The
// list is a pointer to member, so one constant table serves every set.
struct QuadrantRule {
    using Neighbors = UpdateTileMapView::Neighbors;

    TileMapBlockView::Quadrant quadrant;
    QuadrantSpritesDefinition::Sprites QuadrantSpritesDefinition::*sprites;
    Neighbors inRow, inColumn, acrossCorner;

    // For the top left quarter with neighbours Left and TopLeft, the index is 1 + 4 = 5. That is
    // an edge that runs across, and inRow is Left, so only the first of the two last flags is set.
    // The index isn't checked against the list here; CompleteSetOf has to approve the set first.
    void Draw(TileMapBlockView &view, const QuadrantSpritesDefinition &set, Neighbors neighbors) const {
        const int index = (neighbors & inRow ? Horizontal : 0) | (neighbors & inColumn ? Vertical : 0) |
                          (neighbors & acrossCorner ? Diagonal : 0);
        const bool isCorner = index == INSIDE_CORNER_INDEX || index == CROSS_CORNER_INDEX;
        const bool runsAcross =
            index == VERTICAL_EDGE_INDEX_ONE || index == VERTICAL_EDGE_INDEX_TWO || index == CENTER_INDEX;
        const bool runsDown =
            index == HORIZONTAL_EDGE_INDEX_ONE || index == HORIZONTAL_EDGE_INDEX_TWO || index == CENTER_INDEX;
        // With index 7 the bottom left quarter gets both flags and the top right quarter neither.
        // Index 0, where no neighbour continues the surface, sets none of the three flags in any
        // quarter.
        view.SetSprite(quadrant, (set.*sprites)[index].Get(), isCorner, runsAcross && inRow == Neighbors::Left,
                       runsDown && inColumn == Neighbors::Bottom);
    }
};

constexpr auto quadrantRules = [] {
    using enum UpdateTileMapView::Neighbors;
    using Quadrant = TileMapBlockView::Quadrant;
    using Set = QuadrantSpritesDefinition;
    return std::array<QuadrantRule, 4>{
        {{Quadrant::TopLeft, &Set::topLeftQuadrantSprites, Left, Top, TopLeft},
         {Quadrant::TopRight, &Set::topRightQuadrantSprites, Right, Top, TopRight},
         {Quadrant::BottomRight, &Set::bottomRightQuadrantSprites, Right, Bottom, BottomRight},
         {Quadrant::BottomLeft, &Set::bottomLeftQuadrantSprites, Left, Bottom, BottomLeft}}};
}();

}

// Chooses the pictures of a surface's blocks. Updates of a block may come out of order: the one with the highest order
// number shows. An update that comes before the block has a view waits for the block's next update.
class UpdateTileMapViewHandler final : public Handler<UpdateTileMapView> {
public:
    static void Describe(TypeDescription<UpdateTileMapViewHandler> type) {
        type.Fields<&UpdateTileMapViewHandler::blockQuadrantSpritesList>();
    }

protected:
    void Handle(UpdateTileMapView &command, BoardController &board, const Action &onComplete) override {
        SetupDict();
        // The call copies what it needs from the command because it may run long after Handle has
        // returned. The board is held by plain pointer and must still exist then.
        const CachedCommand call{
            command.key, {command.order, command.neighbors, command.blockDefinition}, &board, onComplete};
        if (loadsOutstanding > 0)
            commandCache.push_back(call);
        else
            HandleInternal(call);
    }

private:
    struct BlockQuadrantSprites {
        Ref<BlockDefinition> blockDefinition;
        WeakReference quadrantSpritesDefinition;
        static void Describe(TypeDescription<BlockQuadrantSprites> type) {
            type.Fields<&BlockQuadrantSprites::blockDefinition, &BlockQuadrantSprites::quadrantSpritesDefinition>();
        }
    };
    struct TileMapUpdate {
        int32_t order;
        UpdateTileMapView::Neighbors neighbors;
        const BlockDefinition *blockDefinition;
    };
    struct CachedCommand {
        int32_t key;
        TileMapUpdate update;
        BoardController *board;
        Action onComplete;
    };
    using SpriteSet = Ref<QuadrantSpritesDefinition>;

    // Does its work only once. Without an asset service nothing is loaded or counted, so commands
    // run at once, find no set and just complete.
    void SetupDict() {
        const Norvex::ServiceRef<Norvex::AssetService> assets = Norvex::Services::Asset();
        if (std::exchange(isSetUp, true) || !assets)
            return;
        // The full count must stand before the first load starts. If a load of two reports at
        // once, the count goes from 2 to 1; counting up inside the loop would reach 0 too early
        // and release the commands.
        loadsOutstanding = blockQuadrantSpritesList.size();
        for (const BlockQuadrantSprites &entry : blockQuadrantSpritesList) {
            const auto onLoaded = [this, kind = entry.blockDefinition.Get()](const SpriteSet &set) {
                OnLoaded(kind, set);
            };
            assets->Load<QuadrantSpritesDefinition>(entry.quadrantSpritesDefinition)->WithValue({this, onLoaded});
        }
    }

    // The set is null if it could not be loaded.
    void OnLoaded(const BlockDefinition *kind, const SpriteSet &set) {
        // If a block definition is listed twice, the set that arrives first stays. Null sets are
        // stored too, and CompleteSetOf turns them down.
        internalMap.emplace(kind, set);
        // A failed load counts as well, otherwise the waiting commands would never complete.
        if (--loadsOutstanding > 0)
            return;
        // The waiting commands run in the order in which they came. The loop owns the list and the
        // member is already empty, so nothing that onComplete sets off can disturb the iteration.
        for (const CachedCommand &call : std::exchange(commandCache, {}))
            HandleInternal(call);
    }

    void HandleInternal(const CachedCommand &call) {
        // A command without a key or block definition draws nothing but still completes.
        if (call.key != 0 && call.update.blockDefinition)
            Apply(call.key, TakeNewest(call.key, call.update), *call.board);
        call.onComplete();
    }

    // Takes the held update out of the map in any case and returns the one with the higher order.
    // If 7 is held and 5 comes in, 7 is returned; on a tie the incoming one wins. Apply puts the
    // result back if the view is still missing.
    TileMapUpdate TakeNewest(int32_t key, const TileMapUpdate &update) {
        const auto held = pendingUpdateMap.extract(key);
        return held && held.mapped().order > update.order ? held.mapped() : update;
    }

    void Apply(int32_t key, const TileMapUpdate &update, const BoardController &board) {
        const auto applied = appliedOrderMap.find(key);
        // Equal orders are dropped too: once 7 is shown, only 8 or more gets through.
        if (applied != appliedOrderMap.end() && applied->second >= update.order)
            return;
        if (!board.HasBlockView(key)) {
            // The key is free here because TakeNewest has removed any earlier entry, so emplace
            // does store the update.
            pendingUpdateMap.emplace(key, update);
            return;
        }
        auto *view = dynamic_cast<TileMapBlockView *>(board.GetBlockView(key));
        const QuadrantSpritesDefinition *set = CompleteSetOf(update.blockDefinition);
        if (!view || !set)
            return;
        // The order is noted only when the update is really drawn. One that fails for lack of a
        // fitting view or a complete set doesn't block later updates.
        appliedOrderMap[key] = update.order;
        for (const QuadrantRule &rule : quadrantRules)
            rule.Draw(*view, *set, update.neighbors);
    }

    // Returns null for an unknown block, a failed load, or a set in which any quarter has fewer
    // than eight pictures. This is what lets Draw use indexes 0 to 7 unchecked.
    const QuadrantSpritesDefinition *CompleteSetOf(const BlockDefinition *kind) const {
        const auto found = internalMap.find(kind);
        const QuadrantSpritesDefinition *set = found != internalMap.end() ? found->second.Get() : nullptr;
        const auto isFilled = [&](const QuadrantRule &rule) { return (set->*rule.sprites).size() >= All; };
        // The null test has to come first, since isFilled dereferences the set.
        return set && std::ranges::all_of(quadrantRules, isFilled) ? set : nullptr;
    }

    std::vector<BlockQuadrantSprites> blockQuadrantSpritesList;

    // The first command loads all sets. Until they are there, commands wait in commandCache.
    bool isSetUp = false;
    size_t loadsOutstanding = 0;
    std::map<const BlockDefinition *, SpriteSet> internalMap;
    std::vector<CachedCommand> commandCache;
    // By block key: the order number of the update that is shown, and the update that waits for the block's view.
    std::map<int32_t, int32_t> appliedOrderMap;
    std::map<int32_t, TileMapUpdate> pendingUpdateMap;
};
DESCRIBED_TYPE(HandlerDefinitionOf<UpdateTileMapViewHandler>, "MatchGame.UpdateTileMapViewHandlerDefinition")

}
