#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Views/AnimatorView.h"

namespace Hostside {
class Label;
class SpriteRenderer;
}
namespace MatchGame {
class BlockView;
class BoardController;
class BreakBlock;
class Executor;
class MatchedBlocks;
class VariantDefinition;
}

namespace Tarrowby {

class CollectionV2GemModel;

// A piece with "+3", which flies up where such pieces were gathered.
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

// Lets these fly as long as the collection lasts: in levels that can bring it on, until the level is won. Several
// boards of a level are alike.
class CollectionV2BoardCommandListener final : public Target {
public:
    // Without a template nothing flies. The model outlives this.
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
    bool IsWanted(std::string_view block, std::string_view variant) const;
    // The season's picture of the block comes before this one.
    void ShowVisualEffect(const MatchGame::BlockView &block, const Vector3 &position, Sprite *picture, int32_t count);

    const Ref<CollectionV2GameBoardEffect> breakViewTemplate;
    CollectionV2GemModel &model;
    std::vector<Board> boards;
    bool isOnPostLevelFlow = false;
    Norvex::BusHandlers handlers, boardHandlers;
};

}
