/*
 * Turns a request into text for the log, with its parameters as JSON and without callback and
 * timer.
 */
#include "GameServices/connection/Request.h"

#include "GameServices/data/Data.h"

namespace gs::connection {

std::string Request::ToString() const {
    return Format("[Request: RequestId={0}, Name={1}, Params={2}, Timeout={3}, Pending={4}, DeferOOB={5}]", RequestId,
                  Name, data::JSON::Stringify(Params), Timeout, Pending, DeferOOB);
}

}
