% run: /NAME=first /STATUS=NEW /COMMAND-FILE=examples/first-model.cmd
DEFINE SERVICE-LIFE ?
..
% run: /NAME=own /STATUS=NEW /FORCED-EXIT /COMMAND-FILE=examples/own-events.cmd
