#pragma once

#include "Game/Map/Badges/IMapBadge.h"

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Tarrowby {

// A badge without a model. Its Bind() is called by the badges' manager on the map, and by its screen elsewhere.
class BindableMapBadge : public Norvex::AbstractBindableComponent, public IWendalMapBadge {
public:
    Hostside::Transform *Transform() const override { return GetTransform(); }
    void BindPlacement(const BadgePlacement &) override {}

protected:
    Norvex::IComponentBinder *FindBinder() const override {
        Norvex::IComponentBinder *manager = FindBinderOf<IMapBadge>();
        return manager ? manager : AbstractBindableComponent::FindBinder();
    }
};

}
