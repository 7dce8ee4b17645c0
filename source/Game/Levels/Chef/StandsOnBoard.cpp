#include "Game/Levels/LevelManager.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/RectTransform.h"

namespace Tarrowby {

using namespace MatchGame;

// Keeps something in the interface on the upper edge of the board below it, whatever its shape. Without a board of
// tiles it stands where designers put it.
class StandsOnBoard final : public Component {
public:
    static void Describe(TypeDescription<StandsOnBoard> type) {
        type.Base<Component>().Fields<&StandsOnBoard::width, &StandsOnBoard::offset>();
    }

protected:
    void OnCreated() override { usualHeight = RequireRect(*Host()).AnchoredPosition().y; }

    // Follows the edge in each frame, since the board appears, grows and moves with its camera.
    void OnUpdate() override {
        RectTransform &place = RequireRect(*Host());
        const std::optional<float> edge = EdgeBelow(place);
        if (!edge)
            return place.SetAnchoredPosition({place.AnchoredPosition().x, usualHeight});
        const Vector3 position = place.LocalPosition();
        place.SetLocalPosition({position.x, *edge + offset, position.z});
    }

private:
    // Returns the y coordinate of the board's top edge under the object, in the space of the object's parent. Null
    // if there are no tiles under it.
    std::optional<float> EdgeBelow(const RectTransform &place) const {
        const auto *levels = dynamic_cast<const LevelManager *>(Norvex::ServiceRef<ILevelManager>().Get());
        IBoardController *level = levels ? levels->GetBoardController() : nullptr;
        const BoardController *board = level ? level->CurrentBoard() : nullptr;
        if (!board)
            return std::nullopt;
        const BoardView &view = board->View();
        const Matrix4x4 toSpace = place.Parent()->WorldToLocal(), &toWorld = view.GetTransform()->LocalToWorld();
        const auto seen = [&](const Vector2 &cell) {
            return toSpace.MultiplyPoint(toWorld.MultiplyPoint(view.GetLocalPosition(Vector3(cell.x, cell.y, 0))));
        };
        std::optional<float> edge;
        for (const TileModel &tile : board->Board().Tiles()) {
            if (!levels->HasTileAt(tile.gridKey))
                continue;
            const Vector2 cell = Vector2(tile.gridKey);
            const float left = seen(cell - Vector2(0.5f, 0)).x, right = seen(cell + Vector2(0.5f, 0)).x;
            if (right < place.LocalPosition().x - width / 2 || left > place.LocalPosition().x + width / 2)
                continue;
            edge = std::max(edge.value_or(-INFINITY), seen(cell + Vector2(0, 0.5f)).y);
        }
        return edge;
    }

    // The object's width, and how far its foot is above the edge.
    float width = 0;
    float offset = 0;
    float usualHeight = 0;
};
DESCRIBED_TYPE(StandsOnBoard, "Tarrowby.StandsOnBoard")

}
