% run: /MENUFILE=examples/engine-menus.txt /NAME=nested /STATUS=NEW /FORCED-EXIT /COMMAND-FILE=examples/nested.cmd
% run: /MENUFILE=examples/engine-menus.txt /NAME=waves /STATUS=NEW /FORCED-EXIT /COMMAND-FILE=examples/crossing-rate.cmd
% run: /MENUFILE=examples/engine-menus.txt /NAME=wear /STATUS=NEW /FORCED-EXIT /COMMAND-FILE=examples/process.cmd
% run: /MENUFILE=examples/engine-menus.txt /NAME=wear
PRINT RESULT SUMMARY
EXIT
