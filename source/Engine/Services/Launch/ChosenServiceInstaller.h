#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"

namespace Norvex {

// The kind whose service is made as the class that designers name, so that a game can have one of its own.
template <typename TInterface>
class ChosenServiceInstaller : public AbstractServiceInstaller<TInterface> {
public:
    static void Describe(TypeDescription<ChosenServiceInstaller> type) {
        type.template Base<AbstractServiceInstaller<TInterface>>()
            .template Field<&ChosenServiceInstaller::implementationType>("implementationType");
    }

protected:
    const Type *GetImplementationType() const override { return implementationType; }

private:
    const Type *implementationType = nullptr;
};

}
