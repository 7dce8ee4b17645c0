#pragma once

#include "Hostside/Scene/Component.h"

namespace gs::services {
class ClientInformation;
}

namespace gs::system {

class SystemAdapter;

// For the web: copies what the page's script says about the browser into the client information.
class SystemJSRouter : public Component {
public:
    static void Describe(TypeDescription<SystemJSRouter> type);

    void OnReceiveUserAgent(const std::string &userAgent);
    void OnReceivePlatform(const std::string &platform);
    void OnReceiveSource(const std::string &source);

    // Whoever creates this component must set both pointers. The objects must outlive the component.
    SystemAdapter *Adapter = nullptr;
    services::ClientInformation *Info = nullptr;
};

}
