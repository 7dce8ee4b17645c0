#pragma once

#include "MatchGame/Board/ViewTypes.h"
#include "MatchGame/Commands/Command.h"

#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

#include <memory>
#include <typeinfo>
#include <vector>

namespace MatchGame {

class BoardController;

// Returns an entry of a handler's list, by the index that a command names; null for an index outside the list.
template <typename T>
T *EntryAt(const std::vector<Ref<T>> &entries, int32_t index) {
    return static_cast<uint32_t>(index) < entries.size() ? entries[index].Get() : nullptr;
}

// The part of a handler that the executor uses.
class IHandler : public Target {
public:
    virtual const std::type_info &CommandType() const = 0;
    virtual void Play(Command &command, BoardController &board, const Action &onComplete) = 0;
};

// Shows the board's commands of class T, but not of derived classes. BoardController.h tells how to write a handler.
template <typename T>
class Handler : public IHandler {
public:
    // Called before the handler, which only shows the command when this has called `next`. If it never does, the
    // command counts as played.
    using PreProcessor = Delegate<void(T &command, BoardController &board, const Action &next)>;
    PreProcessor preProcessor;
    // Raised before a command is shown.
    Signal<Handler, T &> onHandle;

    const std::type_info &CommandType() const final { return typeid(T); }
    void Play(Command &command, BoardController &board, const Action &onComplete) final {
        T &own = static_cast<T &>(command);
        if (preProcessor)
            preProcessor(own, board,
                         Action(this, [this, &own, &board, onComplete] { Announce(own, board, onComplete); }));
        else
            Announce(own, board, onComplete);
    }

protected:
    // Changes the views, and calls onComplete when that is over; at once if nothing needs to wait.
    virtual void Handle(T &command, BoardController &board, const Action &onComplete) = 0;

private:
    void Announce(T &command, BoardController &board, const Action &onComplete) {
        onHandle.Raise(command);
        Handle(command, board, onComplete);
    }
};

// For commands that show nothing by themselves, but have listeners.
template <typename T>
class DefaultHandler final : public Handler<T> {
protected:
    void Handle(T &, BoardController &, const Action &onComplete) override { onComplete(); }
};

// The asset of a handler. Each board gets a handler of its own.
class HandlerDefinition : public DataAsset {
public:
    virtual std::unique_ptr<IHandler> CreateHandler() const = 0;
    static void Describe(TypeDescription<HandlerDefinition> type);
};

// Holds the prototype of a handler, of which each board gets a copy.
template <typename H>
class HandlerDefinitionOf final : public HandlerDefinition {
public:
    H prototype;

    std::unique_ptr<IHandler> CreateHandler() const override { return std::make_unique<H>(prototype); }
    static void Describe(TypeDescription<HandlerDefinitionOf> type) {
        type.template Base<HandlerDefinition>().template Field<&HandlerDefinitionOf::prototype>("prototype");
    }
};

}
