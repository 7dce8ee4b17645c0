/*
 * Forces the client's data to disk: a FileStoreV3 is written directly and reports its success,
 * another kind of store is committed and counted as written, and without an injector the result is
 * false.
 */
#include "Engine/State/ClientStore.h"

#include "Engine/Services/Services.h"
#include "Engine/State/FileStoreV3.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"

namespace Norvex {

bool WriteClientStore() {
    const auto injector = gs::GS::GetInjector();
    if (!injector)
        return false;
    gs::store::Store &store = injector->GetService<gs::store::Store>();
    if (auto *files = dynamic_cast<FileStoreV3 *>(&store))
        return files->WriteStoreToDocuments();
    store.Commit();
    return true;
}

bool WritePlayerState() {
    Services::Client()->Update();
    return WriteClientStore();
}

}
