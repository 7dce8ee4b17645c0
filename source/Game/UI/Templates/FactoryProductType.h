#pragma once

namespace Tarrowby {

// The root of the holders of keys by which factories find their definitions.
struct FactoryProductType {};

}
