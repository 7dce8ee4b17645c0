#pragma once

#include "Foundation/Signal.h"

#include <string>
#include <vector>

namespace Norvex {

// How the consent prompt looks. All that is not named here is as the native side likes it.
struct BannerSettings {
    enum class Layout { Sheet, PopupCenter };
    enum class Alignment { Start, Center };
    enum class Button { AcceptAll, DenyAll, More };

    // The first layer asks in short. Its buttons stand in one column.
    Layout layout = Layout::Sheet;
    std::string headerImageUrl;
    float headerImageHeight = 0;
    Alignment headerImageAlignment = Alignment::Start;
    Alignment titleAlignment = Alignment::Start;
    Alignment messageAlignment = Alignment::Start;
    std::vector<Button> buttons;
    float overlayOpacity = 0.5f;
    // The second one lists the services.
    bool secondLayerHasCloseButton = true;

    bool disablesSystemBackButton = false;
    bool isFullScreen = false;
};

struct ConsentReadyStatus {
    bool bannerRequiredAtLocation = false;
    bool shouldCollectConsent = false;
};

struct ServiceConsent {
    std::string service;
    bool isGranted = false;
};

// The native side of the consent prompt, which keeps the player's answers. It is found by the name of its class, and
// calls back on the main thread.
class IConsentPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.Consent";
    using OnDismissed = Delegate<void(const std::vector<ServiceConsent> &consents)>;

    virtual ~IConsentPlugin() = default;
    virtual void initialize(Delegate<void(const ConsentReadyStatus &)> onReady,
                            Delegate<void(const std::string &message)> onError) = 0;
    virtual void showFirstLayer(const BannerSettings &settings, OnDismissed onDismissed) = 0;
    virtual void showSecondLayer(const BannerSettings &settings, OnDismissed onDismissed) = 0;
    virtual void denyAll() = 0;
    virtual void getTcfData(Delegate<void(const std::string &tcString)> onData) = 0;
    virtual std::string getControllerId() = 0;
};

}
