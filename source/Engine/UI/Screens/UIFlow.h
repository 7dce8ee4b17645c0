#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

namespace Norvex {

// A short run of screens that somebody begins and waits for.
class IUIFlow {
public:
    virtual ~IUIFlow() = default;
    // Calls back once, at the end. The source tells analytics what led here.
    virtual void Begin(Action onComplete, std::string source = {}) = 0;
    // For one of several that follow each other: where it fails, the next has its turn all the same.
    void BeginOrSkip(const Action &onComplete);
};

class AbstractUIFlow : public DataAsset, public virtual IUIFlow {
public:
    static void Describe(TypeDescription<AbstractUIFlow> type);
};

}
