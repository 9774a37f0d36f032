/*
 * Makes the obstacle commands known to the app; a new one needs its own line here.
 */
#include "app/registration.h"

#include "board/obstacles/add_bottle_bonuses_command.h"
#include "board/obstacles/add_wallpaper_command.h"
#include "board/obstacles/pie_destroy_command.h"

void registerBoardObstacles() {
    registerCommand<PAddWallpaperCommand>();
    registerCommand<AddBottleBonusesCommand>();
    registerCommand<PieDestroyCommand>();
}
