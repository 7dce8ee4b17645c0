#include "GameServices/popup/BasePopup.h"

#include "Foundation/Describe.h"
#include "GameServices/data/Data.h"
#include "GameServices/log/Logger.h"
#include "Hostside/Window/Screen.h"

namespace gs::popup {

using data::Data;

void BasePopup::init(PopupFactory &newFactory, const std::string &newEventId, const Dictionary &data,
                     const std::vector<std::string> &newFiles, system::SystemServices &) {
    _data = data;
    factory = &newFactory;
    files = newFiles;
    eventId = newEventId;
    _x = Data::Opt<int32_t>(data, "x", 0);
    _y = Data::Opt<int32_t>(data, "y", 0);
    _width = Data::Get<int32_t>(data, "width");
    _height = Data::Get<int32_t>(data, "height");
    constexpr double step = 0.1;
    // Shrinks the popup until it fits on the screen, but no further than to a tenth, so that the player can still close
    // it.
    while (scale() > 1.5 * step && (width() > Screen::Width() || height() > Screen::Height()))
        SetScale(scale() - step);

    if (factory->filesLoaded(files)) {
        buildAll();
        return RaiseLoaded({});
    }
    if (!factory->filesValid(files))
        throw APIError("A picture can't be read");
    eventsPresent = true;
    factory->AssetLoaded.Add(Delegate(this, &BasePopup::OnAssetLoaded));
    factory->AssetLoadFailed.Add(Delegate(this, &BasePopup::OnAssetLoadFailed));
}

void BasePopup::OnAssetLoaded(const PopupEventArgs &) {
    if (!eventsPresent || !factory->filesLoaded(files))
        return;
    StopListening();
    try {
        buildAll();
    } catch (...) {
        LoggerFactory::GetLogger("gs.popup.Popup").Error("Can't build {0}", eventId, std::current_exception());
        return Fail({});
    }
    RaiseLoaded({});
}

void BasePopup::OnAssetLoadFailed(const PopupEventArgs &args) {
    if (!eventsPresent || factory->filesValid(files))
        return;
    StopListening();
    Fail(args);
}

void BasePopup::Fail(const PopupEventArgs &args) {
    hasFailed = true;
    RaiseLoadFailed(args);
}

void BasePopup::StopListening() {
    if (!std::exchange(eventsPresent, false) || !factory)
        return;
    factory->AssetLoaded.Remove(Delegate(this, &BasePopup::OnAssetLoaded));
    factory->AssetLoadFailed.Remove(Delegate(this, &BasePopup::OnAssetLoadFailed));
}

bool BasePopup::isLoaded() const { return factory && factory->filesLoaded(files); }

Dictionary BasePopup::assets() const {
    const Dictionary loaded;
    if (!isLoaded())
        return loaded;
    for (const std::string &file : files)
        Data::Set(loaded, file, ToValue(factory->getLoadedFile<Object>(file)));
    return loaded;
}

void BasePopup::Dispose() {
    if (!isDestroyed)
        StartRoutine(DisposeOnceLoaded());
}

Routine BasePopup::DisposeOnceLoaded() {
    co_await WaitUntil([this] { return hasFailed || isLoaded(); });
    DisposeAssets();
}

void BasePopup::OnDestroyed() {
    isDestroyed = true;
    StopListening();
    DisposeAssets();
}

void BasePopup::buildAll() { throw APIError("Unimplemented abstract method: buildAll()"); }

void BasePopup::Describe(TypeDescription<BasePopup> type) { type.Base<Component>(); }

}
