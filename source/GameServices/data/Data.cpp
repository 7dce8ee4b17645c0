#include "GameServices/data/Data.h"

#include "CommonSdk/Logging/LoggerManager.h"

namespace gs::data {

void DataLibrary::LogUnsupportedType(const std::string &message) {
    Kelvane::CommonSdk::LoggerManager::GetLogger("gs.data.JSON").Info(message);
}

}
