#include "Hostside/Scene/AssetRequest.h"

#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/HurriedLoading.h"

#include <algorithm>

namespace Hostside {

// The time that loading may take in a frame. At least one file is read in any case.
static TimeSpan ShareOfFrame() { return TimeSpan::FromMilliseconds(HurriedLoading::IsOn() ? 12 : 4); }
// The time that loading must have left in a frame to hand out an asset, since the code that gets it may do something
// slow, such as opening a popup.
static constexpr TimeSpan neededToHandOut = TimeSpan::FromTicks(2 * TimeSpan::TicksPerMillisecond);

// Does the next step of loading. An object within an asset, such as a component of a template, is looked up only once
// the asset is loaded: before that, the look-up would read the whole asset in one step.
bool AssetLoad::Step(AssetLoader &loader) {
    if (!loading) {
        const bool isWithinAsset = !type.DerivesFrom(Type::Of<DataAsset>()) && loader.HasAsset(identifier);
        loading.emplace(loader, identifier, isWithinAsset ? Type::Of<DataAsset>() : type);
    }
    if (loading->Step())
        return true;
    const Object *const found = loading->Result();
    if (!found || Type::OfObject(*found).DerivesFrom(type))
        return false;
    loading.emplace(loader, identifier, type);
    return loading->Step();
}

void AssetLoad::Finish() {
    if (loading)
        result = loading->Result();
    loading.reset();
    isOver = true;
}

AssetQueue::AssetQueue(AssetLoader &loader) : loader(loader) {
    FrameLoop::Current().AddStep(FramePhase::Input, Delegate(this, &AssetQueue::Run));
}

void AssetQueue::Add(std::shared_ptr<AssetLoad> load) {
    load->frame = FrameTime::FrameCount();
    const auto place = std::ranges::upper_bound(loads, load->priority, std::greater(), &AssetLoad::priority);
    loads.insert(place, std::move(load));
}

void AssetQueue::Run() {
    const auto spent = [start = Clock::Current().Monotonic()] { return Clock::Current().Monotonic() - start; };
    do {
        const auto isOlder = [](const auto &load) { return load->frame < FrameTime::FrameCount(); };
        const auto next = std::ranges::find_if(loads, isOlder);
        if (next == loads.end())
            return;
        const std::shared_ptr<AssetLoad> load = *next;
        bool hasMore = false;
        Guarded([&] { hasMore = load->Step(loader); });
        if (hasMore)
            continue;
        if (spent() + neededToHandOut > ShareOfFrame()) {
            load->frame = FrameTime::FrameCount();
        } else {
            std::erase(loads, load);
            load->Finish();
        }
    } while (spent() < ShareOfFrame());
}

}
