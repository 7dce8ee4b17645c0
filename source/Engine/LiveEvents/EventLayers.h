#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Norvex {

// What events of all families have in common towards the player. A model is these itself, or has a component that is.

enum class PlayerFacingStates : int32_t { START, PROGRESS, CLAIM, END, LOCKED };

class IPlayerFacingStateProvider {
public:
    virtual ~IPlayerFacingStateProvider() = default;
    virtual PlayerFacingStates CurrentState() const = 0;

    static IPlayerFacingStateProvider *GetPlayerFacingStateProviderFromModel(IEventModel *model) {
        return model ? model->Find<IPlayerFacingStateProvider>() : nullptr;
    }
};

class IStandardizedEventLayer : public virtual IPlayerFacingStateProvider {
public:
    virtual bool MustPopOnActivate() const = 0;
    virtual bool MustPopOnDeactivate() const = 0;

    static IStandardizedEventLayer *GetLayerFromModel(IEventModel *model) {
        return model ? model->Find<IStandardizedEventLayer>() : nullptr;
    }
};

}
