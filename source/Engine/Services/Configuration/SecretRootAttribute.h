#pragma once

namespace Norvex {

// Marks a root that holds keys to outside services: where its reading fails, its value stays out of the log.
struct SecretRootAttribute {};

}
