#pragma once

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Norvex {

// The handler of a root that code can also request by its interfaces. The root's description must name them, too.
template <typename Root, typename... Interfaces>
class OfferingRootHandler final : public ConfigRootHandler<Root>, public IConfigRootHandler<Interfaces>... {
public:
    Root *Data() const override { return ConfigRootHandler<Root>::Data(); }

    static void Describe(TypeDescription<OfferingRootHandler> type) { type.template Base<ConfigRootHandler<Root>>(); }
};

}
