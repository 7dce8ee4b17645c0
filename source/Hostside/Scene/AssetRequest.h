#pragma once

#include "Foundation/AssetLoader.h"
#include "Hostside/Frames/Routine.h"

#include <optional>
#include <string>
#include <vector>

namespace Hostside {

// Loads with a higher priority come first.
enum class LoadPriority : int32_t { Low = -10, Normal = 0, High = 10 };

// The loading of something with all it refers to, spread over the next frames. It can be polled or awaited, and always
// comes to an end.
class AssetLoad : public Target, public IWaitable {
public:
    AssetLoad(std::string_view identifier, const Type &type, LoadPriority priority)
        : identifier(identifier), type(type), priority(priority) {}

    // A load is never over in the frame in which it was requested.
    bool IsOver() const final { return isOver; }
    // Null before the load is over, and if it has failed.
    Object *Result() const { return result.Get(); }

private:
    friend class AssetQueue;

    // Does the next step of loading. Returns false once there is nothing left to do.
    bool Step(AssetLoader &loader);
    void Finish();

    const std::string identifier;
    const Type &type;
    const LoadPriority priority;
    Ref<Object> result;
    int frame = 0;
    std::optional<AssetLoader::Loading> loading;
    bool isOver = false;
};

template <typename T>
class AssetRequest final : public AssetLoad {
public:
    AssetRequest(std::string_view identifier, LoadPriority priority) : AssetLoad(identifier, Type::Of<T>(), priority) {}

    Ref<T> Asset() const { return dynamic_cast<T *>(Result()); }
};

// Spends a little time of every frame on loading.
class AssetQueue final : public Target {
public:
    explicit AssetQueue(AssetLoader &loader);

    void Add(std::shared_ptr<AssetLoad> load);

private:
    void Run();

    AssetLoader &loader;
    // The most urgent first, then the oldest.
    std::vector<std::shared_ptr<AssetLoad>> loads;
};

}

using namespace Hostside;
