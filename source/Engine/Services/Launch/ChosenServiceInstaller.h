#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"

namespace Norvex {

// An installer for which designers name the class of the service, so that a game can use a class of its own.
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
