#pragma once

#include "MatchGame/Presentation/BoardController.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// For commands that are over after one function call. The function gets the board, or the view of the command's block;
// without such a view, it isn't called:
//
//     void Hide(const HideBlock &, BlockView &view) { view.Host()->SetActive(false); }
//     DESCRIBED_TYPE(InstantHandlerDefinition<&Hide>, "MatchGame.HideBlockHandlerDefinition")
template <auto show>
class InstantHandler;

template <typename T, void (*show)(const T &, BoardController &)>
class InstantHandler<show> final : public Handler<T> {
public:
    static void Describe(TypeDescription<InstantHandler>) {}

protected:
    void Handle(T &command, BoardController &board, const Action &onComplete) override {
        show(command, board);
        onComplete();
    }
};

template <typename T, void (*show)(const T &, BlockView &)>
class InstantHandler<show> final : public Handler<T> {
public:
    static void Describe(TypeDescription<InstantHandler>) {}

protected:
    void Handle(T &command, BoardController &board, const Action &onComplete) override {
        if (BlockView *view = board.TryGetBlockView(command.key))
            show(command, *view);
        onComplete();
    }
};

template <auto show>
using InstantHandlerDefinition = HandlerDefinitionOf<InstantHandler<show>>;

}
