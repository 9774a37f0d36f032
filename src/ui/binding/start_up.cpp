/*
 * Supplies GameModel as the IModel unless one is registered already.
 */
#include "app/start_up.h"
#include "ui/binding/data_bind_context.h"

void startUp::binding() { registerComponentIfAbsent<IModel, GameModel>(); }
