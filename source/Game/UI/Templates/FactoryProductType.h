#pragma once

namespace Tarrowby {

// The base of structs such as StoreBundleType, whose constants are the keys of a factory's definitions.
struct FactoryProductType {};

}
