#pragma once

namespace Tarrowby {

// The base of structs with the keys by which factories find their definitions.
struct FactoryProductType {};

}
