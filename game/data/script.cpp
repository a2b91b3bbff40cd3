/*
 * Lists the fields of a waiting script in two parts; their order here is their order in the save.
 */
#include "game/data/script.h"

#include "game/data/saved_section.h"
#include "game/data/shop_text.h"

namespace heron {

void ScheduledContinuation::Fields(FieldStream& fields) {
    fields.Count(call.code, nextCommand, countdown, triggerHour, call.subject);
    fields.Text(call.text, LongestSavedText);
}

void ScheduledContinuation::LaterFields(FieldStream& fields) {
    fields.List(call.parameters, [&](int32_t& parameter) { fields.Count(parameter); });
    // An earlier save has no such list, and reading one would take what belongs to the next field.
    if (fields.Since(SaveForm::Applied)) {
        fields.List(applicants, [&](int32_t& person) { fields.Int32(person); });
    }
}

}  // namespace heron
