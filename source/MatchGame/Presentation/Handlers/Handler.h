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

// Commands name by its index what a handler's author has listed. None for an index outside the list.
template <typename T>
T *EntryAt(const std::vector<Ref<T>> &entries, int32_t index) {
    return static_cast<uint32_t>(index) < entries.size() ? entries[index].Get() : nullptr;
}

// What the executor knows of a handler.
class IHandler : public Target {
public:
    virtual const std::type_info &CommandType() const = 0;
    virtual void Play(Command &command, BoardController &board, const Action &onComplete) = 0;
};

// Shows the commands of exactly one class. BoardController.h tells how to write one.
template <typename T>
class Handler : public IHandler {
public:
    // Comes before the handler, and decides when it goes on. A command that it drops counts as played.
    using PreProcessor = Delegate<void(T &command, BoardController &board, const Action &next)>;
    PreProcessor preProcessor;
    // A command is about to be shown.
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
    // Changes the views, and calls back when that is over; at once where nothing needs to wait.
    virtual void Handle(T &command, BoardController &board, const Action &onComplete) = 0;

private:
    void Announce(T &command, BoardController &board, const Action &onComplete) {
        onHandle.Raise(command);
        Handle(command, board, onComplete);
    }
};

// For commands that show nothing by themselves, but that others listen to.
template <typename T>
class DefaultHandler final : public Handler<T> {
protected:
    void Handle(T &, BoardController &, const Action &onComplete) override { onComplete(); }
};

// Authors a handler. Each board gets one of its own.
class HandlerDefinition : public DataAsset {
public:
    virtual std::unique_ptr<IHandler> CreateHandler() const = 0;
    static void Describe(TypeDescription<HandlerDefinition> type);
};

// The handlers are copies of the prototype.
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
