/*
 * Checks how UpdateTileMapView commands draw a block from four mirrored quarter sprites. The
 * fixture writes the sprites and the set as content and gives the piece a view with four
 * renderers; StartWithSet then ties the block definition to a set and starts a board of one block.
 * Send executes a command, Drawn reads the renderers back, and `completed` keeps the order numbers
 * as the commands finish.
 */
#include "MatchGame/Commands/TileMapCommands.h"
#include "MatchGame/Presentation/Views/BlockViewKinds.h"
#include "MatchGame/PresentedBoard.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Hostside/Scene/Template.h"

namespace MatchGame {

namespace {

// Each sprite is named by its index.
struct TileMapHandlerTest : PresentedBoardTest {
    using enum UpdateTileMapView::Neighbors;

    TileMapHandlerTest() {
        std::string sprites;
        // Builds the JSON list piece by piece: index 0 opens it with ["0", the others add ,"1" up
        // to ,"7", and the closing bracket follows where the set is written.
        for (int index = 0; index < 8; index++) {
            std::ofstream(ContentLoader::Current().Root() / Format("{0}.svg", index))
                << R"(<svg xmlns="http://www.w3.org/2000/svg" width="1" height="1"/>)";
            sprites += Format("{0}\"{1}\"", index ? "," : "[", index);
        }
        // All four quarters get the same list, so the index in Drawn tells which entry was picked,
        // whichever quarter it is in. Doubled braces are literal ones for Format.
        Write("Set", Format(R"({{"type": "MatchGame.QuadrantSpritesDefinition", "topLeftQuadrantSprites": {0},
            "topRightQuadrantSprites": {0}, "bottomRightQuadrantSprites": {0}, "bottomLeftQuadrantSprites": {0}}})",
                            sprites + "]"));
        kind = Load<BlockDefinition>("Kind", R"({"type": "MatchGame.BlockDefinition"})");
        test.piece.baseView = Load<Template>("View", R"({"type": "Template", "object": {
            "components": {"TileMapBlockView": {"topLeftQuadrant": "A", "topRightQuadrant": "B",
                                                "bottomRightQuadrant": "C", "bottomLeftQuadrant": "D"}},
            "children": [{"name": "A", "components": {"SpriteRenderer": {}}},
                         {"name": "B", "components": {"SpriteRenderer": {}}},
                         {"name": "C", "components": {"SpriteRenderer": {}}},
                         {"name": "D", "components": {"SpriteRenderer": {}}}]}})")
                                  ->Root()
                                  ->GetComponent<BlockView>();
    }
    // The name is spliced between two raw strings that hold its quotation marks. It need not
    // exist: "Missing" is never written as content.
    void StartWithSet(const std::string &set) {
        UseHandler("UpdateTileMapView", R"({"blockQuadrantSpritesList": [{"blockDefinition": "Kind",
            "quadrantSpritesDefinition": ")" +
                                            set + R"("}]})");
        Norvex::Services &services = Norvex::Services::Container();
        services.BindInstance(std::make_shared<Norvex::LoggingService>());
        services.BindInstance(std::make_shared<Norvex::EventService>());
        services.BindInstance(std::make_shared<Norvex::AsyncService>());
        services.BindInstance(std::make_shared<Norvex::AssetService>());
        Start({"R"});
    }
    void Send(int neighbors, int32_t order) {
        board->ExecuteCommand<UpdateTileMapView>([this, order] { completed.push_back(order); }, test.At(0, 0)->key,
                                                 kind, UpdateTileMapView::Neighbors(neighbors), order, 0u);
    }
    // Returns what each quarter of the block shows, clockwise from the top left: the sprite's index and its mirroring.
    std::string Drawn() {
        std::string text;
        for (const SpriteRenderer *quarter : ViewAt(0, 0)->GetComponentsInChildren<SpriteRenderer>()) {
            text += quarter->Sprite() ? quarter->Sprite()->Name() : "-";
            text += Format("{0}{1} ", quarter->FlipX() ? "x" : "", quarter->FlipY() ? "y" : "");
        }
        return text;
    }

    const BlockDefinition *kind;
    std::vector<int32_t> completed;
};

TEST_F(TileMapHandlerTest, UpdatesWaitForThePicturesAndTheNewestShows) {
    StartWithSet("Set");
    Send(Top | Left, 5);
    // The lower order number comes later. Both commands complete, in the order they were sent, but
    // the picture stays that of order 5.
    Send(None, 3);
    EXPECT_TRUE(completed.empty());
    Step(5);
    EXPECT_EQ(completed, (std::vector{5, 3}));
    EXPECT_EQ(Drawn(), "3 2 0 1x ");

    // Order 7 arrives while the block has no view. The view created afterwards still shows it, and
    // order 6 is too old to replace it.
    board->DiscardBlockView(test.At(0, 0)->key);
    Send(255, 7);
    board->CreateBlockView(*test.At(0, 0));
    Send(None, 6);
    EXPECT_EQ(Drawn(), "7x 7 7y 7xy ");
}

TEST_F(TileMapHandlerTest, ASetThatIsMissingHoldsNothingUp) {
    StartWithSet("Missing");
    Send(Top, 0);
    Step(5);
    // The command completes although no quarter ever gets a sprite.
    EXPECT_EQ(completed.size(), 1u);
    EXPECT_EQ(Drawn(), "- - - - ");
    TakeErrors();
}

}

}
