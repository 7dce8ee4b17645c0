#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Hands out files to anybody: the seed's bundles under /cdn/<platform>/<app version>/<bundle>/<hash>, its pages/ at the
// root, and /crossdomain.xml, which the game requests to find out whether it is online.
class ContentNetwork : public Service {
public:
    explicit ContentNetwork(Frame &frame);

private:
    Answer ServeBundle(const Request &request);
};

}
