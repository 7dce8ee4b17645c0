#pragma once

#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Foundation/Asset.h"

namespace Norvex {

// Has something to do once, when the app is ready for it. Its owner calls it.
class IInitializable {
public:
    virtual ~IInitializable() = default;
    virtual void Initialize() = 0;
};

// The same for what needs something to begin with.
template <typename T>
class IInitializableWith {
public:
    virtual ~IInitializableWith() = default;
    virtual void Initialize(T initializer) = 0;
};

// Logic that designers switch on by listing its asset: it starts once the whole app is wired.
class AbstractBootableObject : public DataAsset, public IInitializable {
public:
    static void Describe(TypeDescription<AbstractBootableObject> type);
};

// The base of those that follow the configuration. What holds at the start they apply themselves.
class ConfigBootableObject : public AbstractBootableObject {
public:
    void Initialize() override;

    static void Describe(TypeDescription<ConfigBootableObject> type);

protected:
    virtual void OnConfigChange(const ConfigChangeEvent &event) = 0;
};

// How the app uses the device.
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
