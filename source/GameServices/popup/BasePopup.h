#pragma once

#include "GameServices/popup/Asset.h"
#include "Hostside/Scene/Component.h"

namespace gs::popup {

// A popup that waits until the factory has loaded its pictures, and then builds its content.
class BasePopup : public Component, public Placed<Popup> {
public:
    static void Describe(TypeDescription<BasePopup> type);

    // Builds the popup as soon as its pictures are loaded. A mistake in the description throws an error, or raises
    // PopupLoadFailed if it is only found after this call.
    void init(PopupFactory &newFactory, const std::string &newEventId, const Dictionary &data,
              const std::vector<std::string> &newFiles, system::SystemServices &system) override;

    const Dictionary &data() const override { return _data; }
    Dictionary assets() const override;
    bool isLoaded() const override;
    void Dispose() override;

protected:
    void OnDestroyed() override;

    virtual void DisposeAssets() = 0;
    virtual void buildAll();

    const std::string &EventId() const { return eventId; }
    PopupFactory *Factory() const { return factory.Get(); }

private:
    void OnAssetLoaded(const PopupEventArgs &args);
    void OnAssetLoadFailed(const PopupEventArgs &args);
    void Fail(const PopupEventArgs &args);
    void StopListening();
    Routine DisposeOnceLoaded();

    Dictionary _data = nullptr;
    std::string eventId;
    std::vector<std::string> files;
    Ref<PopupFactory> factory;
    bool eventsPresent = false;
    bool hasFailed = false;
    bool isDestroyed = false;
};

}
