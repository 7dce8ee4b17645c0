/*
 * Passes the data library's messages about unsupported types to a logger.
 */
#include "GameServices/data/Data.h"

#include "GameServices/log/Logger.h"

namespace gs::data {

void DataLibrary::LogUnsupportedType(const std::string &message) {
    LoggerFactory::GetLogger("gs.data.JSON").Info(message);
}

}
