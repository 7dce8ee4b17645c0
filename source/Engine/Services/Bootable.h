#pragma once

#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Foundation/Asset.h"

namespace Norvex {

// An object that does something once, when the app is ready for it. Its owner calls Initialize.
class IInitializable {
public:
    virtual ~IInitializable() = default;
    virtual void Initialize() = 0;
};

// An IInitializable whose Initialize needs an argument.
template <typename T>
class IInitializableWith {
public:
    virtual ~IInitializableWith() = default;
    virtual void Initialize(T initializer) = 0;
};

// Code that designers switch on by listing this asset. It starts once all services of the app are installed.
class AbstractBootableObject : public DataAsset, public IInitializable {
public:
    static void Describe(TypeDescription<AbstractBootableObject> type);
};

// Base class of bootables that react to changes of the configuration. They must apply the initial configuration
// themselves.
class ConfigBootableObject : public AbstractBootableObject {
public:
    void Initialize() override;

    static void Describe(TypeDescription<ConfigBootableObject> type);

protected:
    virtual void OnConfigChange(const ConfigChangeEvent &event) = 0;
};

// Settings for how the app uses the device.
class RuntimeSettings : public AbstractBootableObject {
public:
    void Initialize() override;

    static void Describe(TypeDescription<RuntimeSettings> type);

private:
    int32_t targetFrameRate = 60;
    bool fullScreen = false;
    bool multiTouchEnabled = true;
};

}
