#pragma once

#include "Engine/Utilities/ComponentHolder.h"
#include "Foundation/Signal.h"

#include <deque>

namespace Tarrowby {

// A step that calls back when it is complete, and may consist of further steps.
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

// A sequence that designers put together. Each Begin runs all of its components that are sequences.
class ScriptableComponentSequence : public Norvex::AssetComponentHolder, public BasicSequence {
public:
    void Begin(Action whenComplete) override;
    // Ignores steps that are neither assets nor components.
    void Add(ISequence &item) override;

    static void Describe(TypeDescription<ScriptableComponentSequence> type);

private:
    std::vector<Ref<Object>> addedComponents;
};

}
