#pragma once

#include "Game/Map/Badges/IMapBadge.h"

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Tarrowby {

// A badge without a model. On the map, the badges' manager binds it, elsewhere its screen.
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
