#pragma once

#include "Engine/Utilities/ComponentHolder.h"
#include "Foundation/Signal.h"

#include <deque>

namespace Tarrowby {

// A step that takes its time, and may consist of further ones.
class ISequence {
public:
    virtual ~ISequence() = default;
    virtual void Begin(Action complete) = 0;
    // The step has to live until it has run.
    virtual void Add(ISequence &item) = 0;
};

// Runs its steps one after the other, each once.
class BasicSequence : public ISequence {
public:
    void Begin(Action whenComplete) override;
    void Add(ISequence &item) override { currentQueue.push_back(&item); }

protected:
    virtual void Next();
    virtual void Exit();

private:
    Target life;
    Action complete;
    std::deque<ISequence *> currentQueue;
    ISequence *currentItem = nullptr;
};

// One that designers put together: its steps are those of its components that are sequences, at every beginning anew.
class ScriptableComponentSequence : public Norvex::AssetComponentHolder, public BasicSequence {
public:
    void Begin(Action whenComplete) override;
    // Only assets and components count.
    void Add(ISequence &item) override;

    static void Describe(TypeDescription<ScriptableComponentSequence> type);

private:
    std::vector<Ref<Object>> addedComponents;
};

}
