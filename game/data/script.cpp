#include "game/data/script.h"

namespace heron {

void ScheduledContinuation::Fields(FieldStream& fields) {
    fields.Count(call.code, nextCommand, countdown, triggerHour, call.subject);
    fields.Text(call.text);
}

void ScheduledContinuation::ParameterFields(FieldStream& fields) {
    fields.List(call.parameters, [&](int32_t& parameter) { fields.Int32(parameter); });
}

}  // namespace heron
