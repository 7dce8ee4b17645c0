#include "GameServices/popup/DLCPopupFactory.h"

#include "Foundation/Describe.h"
#include "Foundation/Uri.h"

namespace gs::popup {

PopupFactory &DLCPopupFactory::init(system::SystemServices &newSystem, cache::CacheManager &, dlc::DLC &newDlc,
                                    net::Network &newNetwork) {
    system = &newSystem;
    dlc = &newDlc;
    network = &newNetwork;
    return *this;
}

std::string DLCPopupFactory::NameOf(std::string_view address) {
    size_t start = 0;
    for (int slashes = 0; slashes < 3; ++slashes) {
        start = address.find('/', start) + 1;
        if (start == 0 && slashes < 2)
            throw ArgumentError(Format("The address {0} names no file", address));
        if (start == 0)
            return {};
    }
    return Uri::UnescapeDataString(address.substr(start));
}

void DLCPopupFactory::updateFileCache(const std::vector<std::string> &files) {
    const List entries;
    for (const std::string &file : files)
        entries.Add(Dictionary{{"urlname", file}, {"name", NameOf(file)}});
    // The download may replace unreadable files, so they are tried again.
    unreadable.clear();
    dlc->Start(std::string(DLC_ID), {{"dlc", Dictionary{{"contentUrl", ""}, {"files", entries}}}}, 1, true);
}

bool DLCPopupFactory::filesValid(const std::vector<std::string> &files) {
    return std::ranges::all_of(files, [this](const std::string &file) {
        const std::string name = NameOf(file);
        return !unreadable.contains(name) && dlc->ResolvePath(name, true).has_value();
    });
}

bool DLCPopupFactory::filesLoaded(const std::vector<std::string> &files) {
    return filesValid(files) &&
           std::ranges::all_of(files, [this](const std::string &file) { return LoadedFile(file) != nullptr; });
}

Object *DLCPopupFactory::LoadedFile(const std::string &address) {
    const auto found = cachedTextures.find(NameOf(address));
    return found == cachedTextures.end() ? nullptr : found->second.texture.get();
}

void DLCPopupFactory::unloadFile(const std::string &address) {
    const auto found = cachedTextures.find(NameOf(address));
    if (found != cachedTextures.end() && found->second.texture && --found->second.references < 1)
        found->second.texture = nullptr;
}

void DLCPopupFactory::LoadFile(const std::string &address) {
    const OptionalText path = dlc->ResolvePath(NameOf(address), true);
    const std::string localAddress = Uri::FromFile(path.value_or("")).AbsoluteUri();
    const auto onLoaded = [this, address, localAddress](const net::NetworkResponse &response) {
        OnFileLoaded(address, localAddress, response);
    };
    network->Load(net::NetworkRequest({.url = localAddress, .callback = {this, onLoaded}}));
}

void DLCPopupFactory::OnFileLoaded(const std::string &address, const std::string &localAddress,
                                   const net::NetworkResponse &response) {
    if (response.Result != net::NetworkResult::Success) {
        unreadable.insert(NameOf(address));
        RaiseLoadFailed(localAddress);
        return logger.Info("Error while fetching {0} - {1}", localAddress, response.ErrorMessage);
    }
    Owned<Texture2D> texture;
    try {
        texture = Texture2D::Decode(response.Body, address);
    } catch (const FormatError &) {
        unreadable.insert(NameOf(address));
        RaiseLoadFailed(localAddress);
        return logger.Info("Error while loading asset {0}", localAddress);
    }
    CachedTexture &cached = cachedTextures[NameOf(address)];
    cached.texture = std::move(texture);
    ++cached.references;
    RaiseLoaded(localAddress);
}

void DLCPopupFactory::Describe(TypeDescription<DLCPopupFactory> type) { type.Base<Component>(); }
DESCRIBED_TYPE(DLCPopupFactory, "gs.popup.DLCPopupFactory")

}
