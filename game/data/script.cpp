#include "game/data/script.h"

#include "game/data/shop_text.h"

namespace heron {

void ScheduledContinuation::Fields(FieldStream& fields) {
    fields.Count(call.code, nextCommand, countdown, triggerHour, call.subject);
    fields.Text(call.text, LongestSavedText);
}

void ScheduledContinuation::ParameterFields(FieldStream& fields) {
    fields.List(call.parameters, [&](int32_t& parameter) { fields.Count(parameter); });
}

}  // namespace heron
