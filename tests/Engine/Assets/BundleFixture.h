#pragma once

#include "Engine/Assets/AssetService.h"
#include "Engine/Assets/Bundles/AssetConfig.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/Configuration/EnvironmentData.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "Hostside/ContentFixture.h"
#include "StandIns/Backend/TestBackend.h"

namespace Norvex {

// An asset service with a content folder, and a backend to download from. Call Restart after writing the content.
class BundleFixture : public ContentTest {
protected:
    // Adds a bundle to the backend, and returns its hash.
    std::string Serve(const std::string &name, const StandIns::FileSet &files) {
        return backend.Steer()->Seed().AddBundle(name, files);
    }
    std::vector<std::string> Downloads() const {
        std::vector<std::string> paths;
        for (const StandIns::Request &request : backend.Requests("/cdn/"))
            paths.push_back(request.path);
        return paths;
    }

    // Simulates a change of the configuration root "asset".
    void Configure(const Dictionary &root) {
        config.Set("asset", root);
        roots->Update(config, {});
        const auto args = std::make_shared<gs::configuration::ConfigChangedArgs>();
        args->KeysModified = {"asset"};
        Services::Event()->Dispatch(ConfigChangeEvent(args));
    }
    // Restarts the services. The configuration, the preferences and the cache are kept.
    void Restart() {
        services.ResetServicesContainer();
        roots->Initialize(config, {handler.get()});
        roots->Update(config, {});
        environment->cdnURL = "{server}/cdn/{0}/{1}/{2}";
        services.BindInstance(roots);
        services.BindInstance(environment.get());
        services.BindInstance(std::make_shared<EventService>());
        services.BindInstance(std::make_shared<BlockadeService>());
        services.BindInstance(std::make_shared<AsyncService>());
        services.BindInstance(std::make_shared<AssetService>());
        Step();
    }

    TestBackend backend;
    Services &services = Services::Container();
    ServiceRef<AssetService> assets;

private:
    const Dictionary config;
    const Owned<ConfigRootHandler<AssetConfig>> handler = CreateAsset<ConfigRootHandler<AssetConfig>>();
    const std::shared_ptr<ConfigRootCache> roots = std::make_shared<ConfigRootCache>();
    const Owned<EnvironmentData> environment = CreateAsset<EnvironmentData>();
};

}
