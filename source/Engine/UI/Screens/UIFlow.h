#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

namespace Norvex {

// A short sequence of screens.
class IUIFlow {
public:
    virtual ~IUIFlow() = default;
    // Calls back once, at the end. The source tells analytics what opened the screens.
    virtual void Begin(Action onComplete, std::string source = {}) = 0;
    // Like Begin, but also calls back if the flow fails, so that the next one can begin.
    void BeginOrSkip(const Action &onComplete);
};

class AbstractUIFlow : public DataAsset, public virtual IUIFlow {
public:
    static void Describe(TypeDescription<AbstractUIFlow> type);
};

}
