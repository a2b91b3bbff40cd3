/*
 * Passes a plate's fields through the stream in a fixed order, with the dish first, because a
 * plate without one is refused before its other fields are handled.
 */
#include "game/characters/map/plate.h"

#include "framework/data/codec/data_format_exception.h"
#include "game/data/dishes.h"
#include "game/data/lane_shape.h"

namespace heron {

void Plate::Fields(FieldStream& fields, Dishes& dishes, const PersonField& guest) {
    dishes.LinkField(fields, dish);
    if (dish == nullptr) {
        throw DataFormatException("a plate without a dish");
    }
    fields.UInt8(marks, {0, OnStand | HasFood | IsPlate});
    // The range runs from 0 to 4, so Discarded lies outside it.
    fields.UInt8(state, {Riding, Discarded - 1});
    fields.Int16(position, {0, LaneShape::Length - 1});
    guest(fields, promisedTo);
}

}  // namespace heron
