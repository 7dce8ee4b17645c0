#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Foundation/Asset.h"
#include "Foundation/Describe.h"

namespace Norvex {

// Keeps one root of the configuration. The configuration service has a list of these assets.
class ConfigRootHandlerBase : public DataAsset {
public:
    static void Describe(TypeDescription<ConfigRootHandlerBase> type);

    virtual const std::string &RootKey() const = 0;
    virtual const Type &RootType() const = 0;
    // Creates the root with its default values. What `config` says is only applied by UpdateRoot.
    virtual void Initialize(const Dictionary &config) = 0;
    virtual void UpdateRoot(const Dictionary &config) = 0;
};

// Gives access to a root as a T: its own class, or an interface for callers that don't know the class.
template <typename T>
class IConfigRootHandler {
public:
    virtual ~IConfigRootHandler() = default;
    virtual T *Data() const = 0;
};

// Keeps the configuration root whose class is T. A plain handler needs only a name:
//
//     DESCRIBED_TYPE(ConfigRootHandler<ClubsConfig>, "Tarrowby.ClubsConfigHandler")
//
// For a root that is also requested by its interfaces, use OfferingRootHandler.
template <std::derived_from<AbstractConfigRoot> T>
class ConfigRootHandler : public ConfigRootHandlerBase, public IConfigRootHandler<T> {
public:
    static void Describe(TypeDescription<ConfigRootHandler> type) {
        type.template Base<ConfigRootHandlerBase>()
            .template Field<&ConfigRootHandler::baseConfig>("baseConfig")
            .template Field<&ConfigRootHandler::useBaseConfig>("useBaseConfig");
    }

    const std::string &RootKey() const override { return rootKey; }
    const Type &RootType() const override { return Type::Of<T>(); }
    void Initialize(const Dictionary &) override {
        rootKey = Require(AbstractConfigRoot::GetDefaultKey(RootType()), "ConfigRootAttribute");
        data = useBaseConfig && baseConfig ? DeepCopy(*baseConfig) : std::make_shared<T>();
    }
    void UpdateRoot(const Dictionary &config) override {
        const Value *value = config.Find(rootKey);
        if (value && !value->IsNull())
            Require(data, "root").FromObject(*value);
    }
    T *Data() const override { return data.get(); }

private:
    std::string rootKey;
    // The root's first values, if designers want other ones than the defaults.
    std::shared_ptr<T> baseConfig;
    bool useBaseConfig = false;
    std::shared_ptr<T> data;
};

}
