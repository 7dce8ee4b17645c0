#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"

namespace Tarrowby {

// Binds the services that the whole app shares and that need no settings. It knows them by name only, so a class takes
// its place in the table as soon as it describes itself.
class GenericServiceInstaller final : public Norvex::AssetInstaller {
public:
    void InstallBindings() override;
    // Those of the table that this program does not have, in its order. Their rows are skipped.
    static std::vector<std::string_view> MissingClasses();

    static void Describe(TypeDescription<GenericServiceInstaller> type);
};

}
