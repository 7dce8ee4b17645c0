/*
 * Keeps a chain of server addresses whose newest link is an atomic pointer: each object remembers
 * the one it displaced, and without any object a fixed local address is used.
 */
#include "Hostside/Web/ServerRoot.h"

#include "Foundation/Text.h"

#include <atomic>

namespace Hostside {

static constinit std::atomic<const ServerRoot *> currentRoot = nullptr;

std::string ServerRoot::Address() {
    const ServerRoot *root = currentRoot;
    return root ? root->address : "http://127.0.0.1:1";
}

std::string ServerRoot::Fill(std::string_view text) { return Replace(text, "{server}", Address()); }

ServerRoot::ServerRoot(std::string_view address)
    : address(TrimEnd(address, "/")), previous(currentRoot.exchange(this)) {}

ServerRoot::~ServerRoot() { currentRoot = previous; }

}
