#pragma once

#include "StandIns/Backend/Administration/AdministeredResources.h"

namespace StandIns {

// The pages that the workbench opens in a browser, below /console/production and /console/staging. Each resource has
// one; releases are approved on /home/pending_changes. No page contains the administration's key. Approvals need a
// token, which no other web site can read.
class AdministrationConsole : public Service {
public:
    explicit AdministrationConsole(Frame &frame);

private:
    Answer ShowResource(const ResourceKind &kind, const std::string &environment, const std::string &id);
    Answer ShowPending(const std::string &environment);
    Answer Approve(const Request &request, const std::string &environment);
    std::string Token(const std::string &environment);

    AdministeredResources &resources;
};

}
