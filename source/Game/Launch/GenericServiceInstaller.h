#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"

namespace Tarrowby {

// Binds the services that the whole app shares and that need no settings. A table in the source file names their
// classes. Names for which there is no described class are skipped.
class GenericServiceInstaller final : public Norvex::AssetInstaller {
public:
    void InstallBindings() override;
    // The classes that are in the table of services, but not in this program, in order. Their rows are skipped.
    static std::vector<std::string_view> MissingClasses();

    static void Describe(TypeDescription<GenericServiceInstaller> type);
};

}
