#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"

namespace Tarrowby {

// Binds the services that the whole app shares and that need no settings. It finds their classes by name, so a row of
// the table counts as soon as a class of that name describes itself.
class GenericServiceInstaller final : public Norvex::AssetInstaller {
public:
    void InstallBindings() override;
    // The classes of the table that this program does not have, in order. Their rows are skipped.
    static std::vector<std::string_view> MissingClasses();

    static void Describe(TypeDescription<GenericServiceInstaller> type);
};

}
