#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Views/AnimatorView.h"

namespace Hostside {
class Label;
class SpriteRenderer;
}
namespace MatchGame {
class BlockDefinition;
class BlockView;
class BoardController;
class BreakBlock;
class Executor;
class MatchedBlocks;
class VariantDefinition;
}

namespace Tarrowby {

class CollectionV2GemModel;

// An effect that flies up where pieces were gathered: the picture of the piece, with a number such as "+3".
class CollectionV2GameBoardEffect final : public Norvex::AnimatorView {
public:
    struct ViewData {
        Sprite *blockSprite = nullptr;
        std::string scoreString;
    };
    void SetUI(const ViewData &viewData);

    static void Describe(TypeDescription<CollectionV2GameBoardEffect> type);

private:
    Ref<SpriteRenderer> blockImage;
    Ref<Label> scoreLabel;
};

// Shows an effect for all pieces that are gathered in a level that counts for the collection, until the level is won.
// Follows all boards of the level.
class CollectionV2BoardCommandListener final : public Target {
public:
    // Without a template nothing is shown. The model must outlive this object.
    CollectionV2BoardCommandListener(CollectionV2GameBoardEffect *breakViewTemplate, CollectionV2GemModel &model);
    ~CollectionV2BoardCommandListener() override { Dispose(); }
    void Dispose();

private:
    struct Board {
        Ref<MatchGame::Executor> commands;
        Connection matched;
        Connection broken;
    };

    void SubscribeToBoardEvents();
    void UnsubscribeBoardEvents();
    void OnPostLevelFlow() { isOnPostLevelFlow = true; }
    void OnMatchedBlocks(MatchGame::BoardController &board, const MatchGame::MatchedBlocks &command);
    void OnBreakBlock(const MatchGame::BoardController &board, const MatchGame::BreakBlock &command);
    bool IsWanted(const MatchGame::BlockDefinition &block, std::string_view variant) const;
    // Shows the season's picture of the piece if there is one, otherwise the given picture.
    void ShowVisualEffect(const MatchGame::BlockView &block, const Vector3 &position, Sprite *picture, int32_t count);

    const Ref<CollectionV2GameBoardEffect> breakViewTemplate;
    CollectionV2GemModel &model;
    std::vector<Board> boards;
    bool isOnPostLevelFlow = false;
    Norvex::BusHandlers handlers, boardHandlers;
};

}
