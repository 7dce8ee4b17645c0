#pragma once

namespace Norvex {

// Marks a root that holds keys to outside services: if reading it fails, its value isn't logged.
struct SecretRootAttribute {};

}
