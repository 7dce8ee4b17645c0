#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Engine/Utilities/Observable.h"

namespace Norvex {

// The base class of components that show a model, and refresh themselves when it changes.
class Observer : public CoreBehaviour {
public:
    Observable *GetTarget() const { return target.Get(); }
    // Shows the model at once. Null only stops listening to the previous one.
    void SetTarget(Observable *newTarget);

protected:
    virtual void UpdateFromTarget(Observable &observable) = 0;
    void OnDestroyed() override;

private:
    Ref<Observable> target;
};

}
